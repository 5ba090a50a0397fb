using System.Collections;

namespace Streetlore;

/// <summary>The home: which room is shown, whose it is, and what plays in it.</summary>
public sealed class BoxHomeManager : SingletonBehaviour<BoxHomeManager>, IOpenHome
{
    public enum stageType { profile, visit, edit }

    const string DefaultRoom = "642e7eb0dbcc1100113eef79", FirstVisit = "joinHomeFirstTime";

    public BoxHomeSetupManager setup = null!;
    public BoxHomeCharactorManager charactor = null!;
    public BoxHomeControl control = null!;
    public SceneObject home = null!;

    public mBoxHomeFdData? data, selfData, visitData;
    public bool self = true;
    public List<mBoxHomeFdData> fdRoomList = [];
    public stageType stage;
    public string roomId = DefaultRoom, selfRoomId = DefaultRoom;
    public BoxHomeSpaceShip? spaceShip { get; private set; }
    AudioSource? homeMusicPlayer;
    FurnitureObj? _playing;

    public BoxHomeUI UI => BoxHomeUI.Current!;

    public override void Initialise() => OpenHome.current = this;

    protected override void Destroyed()
    {
        base.Destroyed();
        if (OpenHome.current == this) OpenHome.current = null;
    }

    protected override void FirstFrame()
    {
        RenderGraphicControl.SetRenderGraphicInHome();
        if (StorageService.GetString(FirstVisit) == "")
        {
            HomeOnboardingUI.Instance.Show();
            StorageService.SetString(FirstVisit, "999");
        }
        SoundManager.PlayBgm(SoundManager.BgmType.EmotionalJourney);
        control.Init();
        SpawnSpaceShip(DefaultRoom);
    }

    // ---- rooms

    public void SpawnSpaceShip(string id) => ViewModel.Instance.GetBoxHomeProfileData(reply =>
    {
        if (!this.IsAlive()) return;
        data = new() { room = reply.rooms };
        SwitchSpaceShip(id, data);
    });

    /// <summary>A room that cannot be shown leaves the one that is.</summary>
    public void SwitchSpaceShip(string? id, mBoxHomeFdData data)
    {
        var room = data.room.Find(room => room.roomID == id) ?? data.room.FirstOrDefault();
        if (room is null || DataCollection.GetRooms().Find(known => known._id == room.roomID)?.roomAddress is not { } address || Content.Current.Find(address) is not { } template)
        {
            Common.HandleError(new ParseException($"There is no room \"{id}\"."));
            return;
        }
        roomId = room.roomID!;
        if (spaceShip.IsAlive())
        {
            BoxHomeFurnitureSpawn.DestoryFurnitureContentObj(setup);
            spaceShip!.owner.SetActive(false);
            spaceShip.owner.Destroy();
        }
        spaceShip = template.Make(home).Get<BoxHomeSpaceShip>()!;
        foreach (var interaction in spaceShip.clickInteractions) interaction.Setup();
        (self, stage) = (room.self, room.self ? stageType.profile : stageType.visit);
        if (self) (selfRoomId, selfData) = (roomId, data);
        else visitData = data;
        if (self) CheckData(room);
        setup.Init();
        UI.profilePanel.Init();
        control.ShowView();
    }

    public mBoxHomeProfileData? GetRoomData(mBoxHomeFdData? data) => data?.room.Find(room => room.roomID == roomId);
    public mBoxHomeProfileData? ownRoom => selfData?.room.Find(room => room.roomID == selfRoomId);

    /// <summary>A room with more of something than the player owns is emptied: the server would refuse it for ever.</summary>
    static void CheckData(mBoxHomeProfileData room)
    {
        if (!room.furnitureData.Select(piece => piece.itemID).Distinct().Any(id => ViewModel.Instance.GetPlayerItemCount(id) < 0)) return;
        room.furnitureData = [];
        ViewModel.Instance.SetBoxHomeFurnitureData(room.roomID, [], () => { });
    }

    public void Confirm(string title, string content, string confirmText, Action? confirmed) => UI.confirmPanel.Ask(title, content, "", confirmText, confirmed);

    // ---- music

    public void ToggleMusic(FurnitureObj piece)
    {
        if (piece.isPlaying)
        {
            StopHomeMusic();
            piece.isPlaying = false;
            return;
        }
        piece.isPlaying = true;
        var track = piece.musicData!.songTracks[0];
        if (track.trackPath.NotEmpty()) PlayHomeMusicByPath(track.trackPath!, piece);
        else if (track.addressName.NotEmpty()) PlayHomeMusicByAddressable(track.addressName!, piece);
    }

    public void PlayHomeMusicByPath(string path, FurnitureObj piece) => StartRoutine(SoundManager.GetAudioClipFromUrl(owner, path, clip => Play(clip, piece)));
    public void PlayHomeMusicByAddressable(string address, FurnitureObj piece) => Play(Assets.Find<Sound>(address), piece);

    void Play(Sound? clip, FurnitureObj piece)
    {
        if (clip is null) return;
        SoundManager.PauseBgm();
        homeMusicPlayer ??= owner.Get<AudioSource>() ?? owner.Add<AudioSource>();
        (homeMusicPlayer.clip, homeMusicPlayer.loop, homeMusicPlayer.volume) = (clip, false, StorageService.GetBgmSetting());
        homeMusicPlayer.Play();
        if (_playing.IsAlive() && _playing != piece) _playing!.isPlaying = false;
        _playing = piece;
        StartRoutine(ResumeAfter(clip.seconds, piece));
    }

    static IEnumerator ResumeAfter(float seconds, FurnitureObj piece)
    {
        yield return Wait.Seconds(seconds);
        SoundManager.ResumeBgm();
        if (piece.IsAlive()) piece.isPlaying = false;
    }

    public void StopHomeMusic() => homeMusicPlayer?.Stop();
}
