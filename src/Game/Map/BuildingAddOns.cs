/*
 * Fills the parts of a map building with what the server's change data says: pictures, films, a
 * look for playable games, and music. A MapBuildingAddOn searches the objects above it once, a
 * frame after its start, and calls Setup only when it has found point data; the subclasses do
 * their work there. MapBuildingFunction is separate: it keeps a shared table by id through which
 * other code can reach a Trigger or End. MapBuildingSoundManager goes its own way too, looking
 * only at its direct parent before it loads a clip, plays it and registers itself.
 */
namespace Streetlore;

/// <summary>Something on a building that shows what the server tells of its place.</summary>
public abstract class MapBuildingAddOn : Behaviour
{
    /// <summary>
    /// Set just before Setup runs and not earlier, so subclasses may read it only from Setup on.
    /// </summary>
    protected mMapChangePointData mapChangePointData = null!;
    /// <summary>
    /// May still be null in Setup, as a place can have point data without a game.
    /// </summary>
    protected mGamePoint? gamePointData;
    protected bool isDestroyed { get; private set; }

    protected override void FirstFrame() => StartRoutine(Find());
    protected override void Destroyed() => isDestroyed = true;

    /// <summary>The building learns of its place a frame after it has been made.</summary>
    System.Collections.IEnumerator Find()
    {
        yield return null;
        for (var above = owner.parent; above is not null; above = above.parent)
        {
            // An ancestor counts only if it carries a MapBuilding whose data has already arrived;
            // otherwise the search goes one level up. When the top is reached without a match,
            // Setup is not called and the add-on stays as its template made it.
            if (above.behaviours.OfType<MapBuilding>().FirstOrDefault(building => building.data is not null)?.data is not { } change)
                continue;
            gamePointData = change.gamePoint;
            // A change without point data does not end the search, though its game point is kept
            // unless an ancestor further up replaces it.
            if (change.pointData is not { } point) continue;
            mapChangePointData = point;
            Setup();
            yield break;
        }
    }

    public abstract void Setup();
}

/// <summary>A board with one of the pictures of the place.</summary>
public sealed class MapBuildingImageBoard : MapBuildingAddOn
{
    public int _imagePathIndex;
    public SceneObject? _imageRenderer;
    Picture? _texture;

    public override void Setup() => SetImage();

    public async void SetImage()
    {
        if (_imageRenderer is null) return;
        // An index beyond the end of the list gives null, so a place with two pictures switches
        // off the board whose index is 2.
        if (mapChangePointData.imagePath.ElementAtOrDefault(_imagePathIndex) is not { } address)
        {
            owner.SetActive(false);
            return;
        }
        // The picture is kept, so another call does not load it again; after a failed load the
        // field is still null and the next call tries once more.
        _texture ??= await GetRemoteTexture(address);
        // The board may have been destroyed during the await, hence the check before its material
        // is touched.
        if (!isDestroyed) Material.Of(_imageRenderer).picture = _texture;
    }

    /// <summary>Null when it cannot be had.</summary>
    public static async Task<Picture?> GetRemoteTexture(string url)
        => CustomRawImage.FindOwn(url) ?? await UrlImageController.GetRemoteTexture(url);
}

/// <summary>A screen with one of its films, without a sound.</summary>
public sealed class MapBuildingVideoBoard : MapBuildingAddOn
{
    public int videoPathIndex;
    public VideoPlayer? videoPlayer;

    public override void Setup()
    {
        if (videoPlayer is null) return;
        // Stopping comes before the address is looked up, so a film from an earlier Setup also
        // ends when the board is about to be switched off.
        videoPlayer.Stop();
        if (mapChangePointData.videoPath.ElementAtOrDefault(videoPathIndex) is not { } address)
        {
            owner.SetActive(false);
            return;
        }
        (videoPlayer.url, videoPlayer.mute) = (address, true);
        videoPlayer.Play();
    }
}

/// <summary>Looks different while its game can be played.</summary>
public sealed class MapBuildingGamePoint : MapBuildingAddOn
{
    public List<SceneObject> _showOnActive = [], _hideOnActive = [];
    /// <summary>
    /// True means that the game is shown as playable. It starts true so that PhysicsStep does
    /// nothing until Setup has read the real state.
    /// </summary>
    bool _inActive = true;
    DateTime _targetActiveTime;

    public override void Setup() => GetActiveInfo();

    public void GetActiveInfo()
    {
        (_inActive, _targetActiveTime) = (gamePointData?.status == true, TimeService.Now);
        // Only a status of false with a date sets a later moment. With a date one hour ahead the
        // _hideOnActive things show for that hour, then PhysicsStep swaps the lists; without a
        // date the moment is now, and the swap comes as soon as the clock has moved on.
        if (gamePointData is { status: false, refreshAt: { Length: > 0 } date }) _targetActiveTime = Dates.Parse(date);
        UpdatePresent();
    }

    public void UpdatePresent()
    {
        foreach (var thing in _showOnActive) thing.SetActive(_inActive);
        foreach (var thing in _hideOnActive) thing.SetActive(!_inActive);
    }

    protected override void PhysicsStep()
    {
        // Once _inActive is true this returns at once, so the swap happens a single time for each
        // GetActiveInfo.
        if (_inActive || TimeService.Now <= _targetActiveTime) return;
        _inActive = true;
        UpdatePresent();
    }
}

/// <summary>Something that a building does when a code names it: a view, a light.</summary>
public abstract class MapBuildingFunction : Behaviour
{
    /// <summary>Of several with one id the first counts.</summary>
    public static readonly Dictionary<string, MapBuildingFunction> mapFunctionDict = [];
    public string id = "";

    /// <summary>
    /// The id has to be set before Created runs and must not change later, since Destroyed looks
    /// the entry up by it.
    /// </summary>
    protected override void Created() { if (id != "") mapFunctionDict.TryAdd(id, this); }
    /// <summary>
    /// The comparison keeps a duplicate, which was never entered, from removing the first holder of
    /// its id.
    /// </summary>
    protected override void Destroyed() { if (mapFunctionDict.GetValueOrDefault(id) == this) mapFunctionDict.Remove(id); }

    public abstract void Trigger();
    public abstract void End();
}

/// <summary>The music of a building: heard when one comes near.</summary>
public sealed class MapBuildingSoundManager : SoundPlace
{
    public List<AudioSource> audioSources = [];
    public string soundPath = "", soundAddress = "";
    public bool isInitialized { get; private set; }

    /// <summary>What the server names for the place stands above the music that its template brings along.</summary>
    protected override void FirstFrame()
    {
        // Without a path, an address or a source there is nothing to play, so neither loading nor
        // registration begins.
        if (soundPath == "" && soundAddress == "" || audioSources.Count == 0) return;
        if (owner.parent?.Get<CampaignBuilding>() is not { } building) Log.Note("### No CampaignBuilding found");
        else if (building.data?.pointData?.mapMusicData is { } music && (music.musicPath.NotEmpty() || music.musicAddress.NotEmpty()))
            Log.Note("### musicPath || music address have value");
        else StartRoutine(InitLater());
    }

    System.Collections.IEnumerator InitLater()
    {
        yield return Wait.Seconds(1);
        Init();
    }

    public void Init()
    {
        Log.Note($"### try init {owner.name}");
        if (isInitialized) return;
        // Set before loading starts, so a second Init cannot load or register twice; it also stays
        // true when the load fails.
        isInitialized = true;
        LoadSound();
        RegisterToSoundManager();
    }

    public void LoadSound()
    {
        Log.Note($"#### LoadSound: {soundPath} || {soundAddress}");
        // The path wins when both are given. Either way Load hands the string to the same service,
        // and only the log texts differ.
        if (soundPath != "") LoadAudioClipByPath(soundPath);
        else if (soundAddress != "") LoadAudioClipByAddressable(soundAddress);
    }

    public void LoadAudioClipByPath(string path)
        => Load("ByPath", path, load => $"Failed to load audio clip from URL: {path}\nError: {load.failure?.Message}");
    public void LoadAudioClipByAddressable(string address)
        => Load("ByAddressable", address, _ => $"Failed to load audio clip from Addressable: {address}");

    void Load(string way, string address, Func<Loading, string> complaint)
    {
        Log.Note($"#### LoadAudioClip{way}: {address}");
        // Loading can outlast the building, so the clip is dropped if this behaviour is gone by
        // then.
        AddressableService.Load<Sound>(address, clip => { if (this.IsAlive()) PutSoundToAudioSource(clip); },
            load => Log.Error(complaint(load)));
    }

    public void PutSoundToAudioSource(Sound clip)
    {
        Log.Note($"#### PutSoundToAudioSource: {clip.address}");
        // The volume is set before PlaySound, so that the first notes already follow the player's
        // setting.
        SetVolume(StorageService.GetSfxSetting());
        foreach (var source in audioSources)
        {
            Log.Note($"#### PutSoundToAudioSource: {source.owner.name}");
            (source.clip, source.loop) = (clip, true);
        }
        PlaySound();
    }

    public void RegisterToSoundManager()
    {
        if (SoundManager.HasInstance) SoundManager.RegisterBuildingSoundManager(this);
        else
        {
            Log.Error("SoundManager is not initialized");
            // Tries again after each delay until a SoundManager exists, and gives up when this
            // behaviour is destroyed.
            Common.Delay(1000, () => { if (this.IsAlive()) RegisterToSoundManager(); });
        }
    }

    public void PlaySound() { foreach (var source in audioSources) source.Play(); }
    /// <summary>
    /// Stops the sources and leaves their volume alone, so PlaySound is needed before they are
    /// heard again.
    /// </summary>
    public void MuteSound() { foreach (var source in audioSources) source.Stop(); }
    public override void SetVolume(float volume) { foreach (var source in audioSources) source.volume = volume; }
    public void SetMinDistance(float distance) { foreach (var source in audioSources) source.minDistance = distance; }
    public void SetMaxDistance(float distance) { foreach (var source in audioSources) source.maxDistance = distance; }
}
