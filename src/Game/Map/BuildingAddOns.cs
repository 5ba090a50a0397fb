namespace Streetlore;

/// <summary>Something on a building that shows what the server tells of its place.</summary>
public abstract class MapBuildingAddOn : Behaviour
{
    protected mMapChangePointData mapChangePointData = null!;
    protected mGamePoint? gamePointData;

    protected override void FirstFrame() => StartRoutine(Find());

    /// <summary>The building learns of its place a frame after it has been made.</summary>
    System.Collections.IEnumerator Find()
    {
        yield return null;
        for (var above = owner.parent; above is not null; above = above.parent)
        {
            if (above.behaviours.OfType<MapBuilding>().FirstOrDefault(building => building.data is not null)?.data is not { } change) continue;
            gamePointData = change.gamePoint;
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
    public CustomRawImage _imageRenderer = null!;

    public override void Setup() => SetImage();

    public void SetImage()
    {
        if (mapChangePointData.imagePath.ElementAtOrDefault(_imagePathIndex) is { } address) _imageRenderer.SetImageUrl(address);
        else owner.SetActive(false);
    }
}

/// <summary>A screen with one of its films, without a sound.</summary>
public sealed class MapBuildingVideoBoard : MapBuildingAddOn
{
    public int videoPathIndex;
    public VideoPlayer videoPlayer = null!;

    public override void Setup()
    {
        if (mapChangePointData.videoPath.ElementAtOrDefault(videoPathIndex) is not { } address)
        {
            owner.SetActive(false);
            return;
        }
        (videoPlayer.url, videoPlayer.loop, videoPlayer.mute) = (address, true, true);
        videoPlayer.Play();
    }
}

/// <summary>Looks different while its game can be played.</summary>
public sealed class MapBuildingGamePoint : MapBuildingAddOn
{
    public List<SceneObject> _showOnActive = [], _hideOnActive = [];
    bool _inActive = true;
    DateTime _targetActiveTime;

    public override void Setup() => GetActiveInfo();

    public void GetActiveInfo()
    {
        (_inActive, _targetActiveTime) = (gamePointData?.status == true, TimeService.Now);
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
        if (_inActive || TimeService.Now <= _targetActiveTime) return;
        _inActive = true;
        UpdatePresent();
    }
}

/// <summary>Plays the film of an event for as long as it is there.</summary>
public sealed class EventPlayVideo : Behaviour
{
    public VideoPlayer player = null!;

    public void Setup(string address)
    {
        player.url = address;
        player.Play();
    }

    protected override void Enabled() { if (player.url != "") player.Play(); }
    protected override void Disabled() => player.Stop();
}
