/*
 * Loads rooms, keeps track of whose is shown, and plays the songs of the furniture over the home's
 * own music. FirstFrame prepares the parts and asks for the player's rooms; SwitchSpaceShip finds
 * and loads a model, and Show puts it in place of the old one and sets up everything that depends
 * on it. selfData and visitData hold the homes behind these rooms, with roomId choosing the one
 * that is shown. Replies arrive late, so callbacks check that the home still exists and that their
 * request is still the latest.
 */
using System.Collections;

namespace Streetlore;

/// <summary>The home: which room is shown, whose it is, and what plays in it.</summary>
public sealed class BoxHomeManager : SingletonBehaviour<BoxHomeManager>, IOpenHome
{
    public enum stageType { profile, visit, edit }

    const string DefaultRoom = "642e7eb0dbcc1100113eef79", JoinedKey = "joinHomeFirstTime";

    public BoxHomeSetupManager setup = null!;
    public BoxHomeCharactorManager charactor = null!;
    public BoxHomeControl control = null!;
    public SceneObject home = null!;

    public mBoxHomeFdData? data, selfData, visitData;
    /// <summary>The room that is shown is the player's own.</summary>
    public bool self = true;
    public List<mBoxHomeFdData> fdRoomList = [];
    public stageType stage;
    public string roomId = DefaultRoom, selfRoomId = DefaultRoom;
    public BoxHomeSpaceShip? spaceShip { get; private set; }
    public AudioSource? homeMusicPlayer { get; private set; }
    FurnitureObj? _playing;
    /// <summary>
    /// _wanted numbers the requests for rooms and _songs the songs, so that a late callback can
    /// tell whether it is outdated. _silences counts the pauses not yet taken back.
    /// </summary>
    int _wanted, _songs, _silences;                         // for each song the home's own music waits once

    public BoxHomeUI UI => BoxHomeUI.Current!;

    public override void Initialise() => OpenHome.current = this;

    protected override void Destroyed()
    {
        base.Destroyed();
        if (OpenHome.current == this) OpenHome.current = null;
        // Each pause still open is taken back here, or the music would stay silent after the home
        // is left.
        for (; _silences > 0; _silences--) SoundManager.ResumeBgm();
    }

    protected override void FirstFrame()
    {
        RenderGraphicControl.SetRenderGraphicInHome();
        if (StorageService.GetInt(JoinedKey) == 0)
        {
            HomeOnboardingUI.Instance.Show();
            StorageService.SetInt(JoinedKey, 999);
        }
        SoundManager.PlayBgm(SoundManager.BgmType.EmotionalJourney);
        fdRoomList = [];
        UI.footer.Init();
        // Hands setup to the control, which needs it as soon as a room has arrived.
        control.Init();
        roomId = DefaultRoom;
        SpawnSpaceShip(roomId);
        homeMusicPlayer = owner.Get<AudioSource>();
    }

    // ---- rooms

    public void SpawnSpaceShip(string id) => ViewModel.Instance.GetBoxHomeProfileData(reply =>
    {
        if (!this.IsAlive()) return;
        data = new() { room = reply.rooms };
        SwitchSpaceShip(id, data);
    });

    /// <summary>The room that was asked for last is the one that comes. One that cannot be shown leaves the one that is.</summary>
    public void SwitchSpaceShip(string? id, mBoxHomeFdData data)
    {
        // An unknown id falls back to the first room; Missing is reached only if there is none, or
        // its type has no address.
        var room = data.room.Find(room => room.roomID == id) ?? data.room.FirstOrDefault();
        if (room?.roomID is not { } type || DataCollection.GetRooms().Find(known => known._id == type)?.roomAddress is not { } address)
        {
            Missing(id);
            return;
        }
        // The player's own rooms stay in one shared object, so changes made through selfData are
        // seen in data as well.
        if (room.self && this.data is { } own) data = own;  // found by its code, it would be furnished in a copy
        // If A is asked for as 1 and then B as 2, A's late model finds 1 against 2 and is dropped,
        // and so is its failure.
        var wanted = ++_wanted;
        AddressableService.Load<Template>(address, model =>
        {
            if (this.IsAlive() && wanted == _wanted) Show(model, type, data);
        }, _ => { if (this.IsAlive() && wanted == _wanted) Missing(id); });
    }

    static void Missing(string? id) => Common.HandleError(new ParseException($"There is no room \"{id}\"."));

    void Show(Template model, string id, mBoxHomeFdData data)
    {
        if (spaceShip.IsAlive()) spaceShip.owner.DestroyNow();
        // Set before Init, since GetRoomData searches by roomId. Init decides self, which
        // CheckData depends on, and setup follows last so that it finds a room already emptied.
        roomId = id;
        spaceShip = model.Make(home).Get<BoxHomeSpaceShip>()!;
        spaceShip.Init();
        Init(data);
        if (self) CheckData(selfData!);
        setup.Init();
        UI.profilePanel.Init();
    }

    public void Init(mBoxHomeFdData data)
    {
        // A room that is not found in the data counts as someone else's.
        self = GetRoomData(data)?.self ?? false;
        if (self) (selfRoomId, selfData) = (roomId, data);
        else visitData = data;
    }

    public mBoxHomeProfileData? GetRoomData(mBoxHomeFdData? data) => data?.room.Find(room => room.roomID == roomId);
    public mBoxHomeProfileData? shownRoom => GetRoomData(self ? selfData : visitData);
    /// <summary>
    /// While visiting, roomId is that of the visited room; selfRoomId still names the player's own
    /// last one.
    /// </summary>
    public mBoxHomeProfileData? ownRoom => selfData?.room.Find(room => room.roomID == selfRoomId);

    /// <summary>A room with more of something than the player owns is emptied: the server would refuse it for ever.</summary>
    public void CheckData(mBoxHomeFdData data)
    {
        if (GetRoomData(data) is not { } room) return;
        // A count below 0 means more pieces placed than owned; exactly 0 is fine. One such piece
        // empties the whole room.
        if (!room.furnitureData.Exists(piece => ViewModel.Instance.GetPlayerItemCount(piece.itemID) < 0)) return;
        room.furnitureData = [];
        ViewModel.Instance.SetBoxHomeFurnitureData(room.roomID, [], () => { });
    }

    public void Confirm(string title, string content, string confirmText, Action? confirmed)
    {
        var panel = UI.confirmPanel;
        panel.Init(title, content, "", confirmText, panel.Hide, () =>
        {
            // Hidden before the action runs, so that the action can open the panel again for
            // another question.
            panel.Hide();
            confirmed?.Invoke();
        });
    }

    // ---- music

    public void PlayHomeMusicByPath(string musicPath, FurnitureObj furniture)
        => StartRoutine(LoadAudioClipByPath(musicPath, clip => Play(clip, furniture)));

    public void PlayHomeMusicByAddressable(string addressName, FurnitureObj furniture)
        => AddressableService.Load<Sound>(addressName, clip => Play(clip, furniture));

    public IEnumerator LoadAudioClipByPath(string musicPath, Action<Sound?> onComplete)
    {
        var load = Assets.Load<Sound>(musicPath);
        yield return load;
        if (load.hasFailed) Log.Warn($"Failed to load audio clip from URL: {musicPath}\nError: {load.failure?.Message}");
        onComplete(load.asset);
    }

    void Play(Sound? clip, FurnitureObj furniture)
    {
        // Returns before the pause: a song that failed to load must not silence the home's music.
        if (clip is null || !this.IsAlive()) return;
        SoundManager.PauseBgm();
        _silences++;
        homeMusicPlayer ??= owner.Add<AudioSource>();
        (homeMusicPlayer.clip, homeMusicPlayer.loop) = (clip, false);
        SoundManager.CountAsMusic(homeMusicPlayer);
        homeMusicPlayer.Play();
        // The same piece starting another song keeps its mark; only a different one loses it.
        if (_playing.IsAlive() && _playing != furniture) _playing.isPlaying = false;
        _playing = furniture;
        var song = ++_songs;
        // If a second song starts 10 seconds into one of 30, two pauses are open. The first timer
        // takes one back and leaves the furniture alone, because its number is no longer the
        // latest; the second song's timer does the rest.
        Host.Current.Delay(clip.seconds, () =>
        {
            if (_silences == 0) return;                     // they ended with the home
            _silences--;
            SoundManager.ResumeBgm();
            if (song == _songs && furniture.IsAlive()) furniture.isPlaying = false;         // else it plays another by now
        });
    }

    public void StopHomeMusic() => homeMusicPlayer?.Stop();
}
