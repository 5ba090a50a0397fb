using System.Collections;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>One point on the ground: is it inside the building, and in which cell of the earth? Its colour tells.</summary>
public sealed class PointInPolyChecker : Behaviour
{
    const string BaseColor = "_BaseColor";
    const int Level = 20;
    const float Above = 1;
    /// <summary>The grid begins at the outermost corner, which a ray may touch in one direction and miss in the other.</summary>
    const float Aside = 0.001f;
    static readonly SKColor Untested = new(255, 235, 4), Alone = SKColors.Gray;
    static readonly SKColor Inside = SKColors.Lime, Outside = SKColors.Red, Known = SKColors.Blue;

    /// <summary>Whom this tool asks for cells.</summary>
    static readonly string Server = Config.Setting("STREETLORE_CELLS_API", "");

    /// <summary>One look along the way: from where, in which direction, and whether it met the building itself.</summary>
    public sealed record CheckRecord(Vector3 checkedPos, string checkedDir, bool hit);

    public sealed class S2ApiReturn : mRecord<S2ApiReturn>
    {
        public bool success;
        public int code;
        public string? message_name, message;
        public S2ApiReturnResult result = null!;
    }

    public sealed class S2ApiReturnResult : mRecord<S2ApiReturnResult> { public string? s2_id; }

    public SceneObject myRenderer = null!;

    public bool progressed { get; set; }
    public bool inside { get; private set; } = true;
    public bool hitNothing { get; private set; } = true;
    public double myLat { get; private set; }
    public double myLng { get; private set; }
    public string? s2Cell { get; private set; }
    public List<CheckRecord> checkRecords { get; private set; } = [];
    /// <summary>Only once there is one the looks can be drawn.</summary>
    List<(Vector3, bool)>? checkedRaycast;
    Material myMat = null!;
    SceneObject myStructure = null!;
    int upTrack, rightTrack;
    float checkDistance = 1, upBound, rightBound, downBound, leftBound;

    public void Setup(float up, float right, float down, float left, SceneObject structure, float distance)
    {
        (upBound, rightBound, downBound, leftBound, myStructure, checkDistance) = (up, right, down, left, structure, distance);
        (progressed, inside, hitNothing, checkedRaycast, checkRecords, s2Cell) = (false, true, true, [], [], null);
        myMat = Material.Of(myRenderer);
        UpdateMaterial();
    }

    /// <summary>
    /// Eastwards to the end of the grid. Rays only meet what they come into from outside: those ahead count the ways into the
    /// building, those back the ways out, and who stands inside leaves it once more than they enter.
    /// </summary>
    public void RightTrack(int layers) => inside &= (rightTrack = Track(Vector3.UnitX, rightBound - owner.worldPosition.X, layers)) > 0;

    /// <summary>The same northwards.</summary>
    public void UpTrack(int layers) => inside &= (upTrack = Track(Vector3.UnitZ, upBound - owner.worldPosition.Z, layers)) > 0;

    int Track(Vector3 way, float length, int layers)
    {
        var (track, start) = (0, owner.worldPosition with { Y = Above } + new Vector3(Aside, 0, Aside));
        for (var gone = 0f; gone <= length; gone += checkDistance)
        {
            var at = start + way * gone;
            if (Meets(at, way, "Go")) track--;
            if (Meets(at + way * checkDistance, -way, "Back")) track++;

            bool Meets(Vector3 from, Vector3 direction, string name)
            {
                if (!Physics.Raycast(new(from, direction), out var met, checkDistance, layers)) return false;
                hitNothing = false;
                checkRecords.Add(new(at, name, met.owner == myStructure));
                return met.owner == myStructure;
            }
        }
        return track;
    }

    public void UpdateMaterial() => AssignColor(!progressed ? Untested : hitNothing ? Alone : inside ? Inside : Outside);
    public void AssignColor(SKColor color) => myMat.SetColor(BaseColor, color);

    public void GetMyLatLng() => (myLat, myLng) = VectorMapController.Instance.GetLatLngByVector3(owner.worldPosition);

    public IEnumerator CheckS2Cell()
    {
        GetMyLatLng();
        var server = Server == "" ? Config.defaultApiUrl : Server;
        var asking = Ask($"{server}/points/s2?latitude={Plain(myLat)}&longitude={Plain(myLng)}&level={Level}");
        yield return asking;
        if (asking.Result is not { } answer) yield break;
        Log.Note("s2 cell:" + answer);
        s2Cell = answer;
        AssignColor(Known);
    }

    /// <summary>Never with an exponent.</summary>
    static string Plain(double degrees) => degrees.ToString("0.###############", CultureInfo.InvariantCulture);

    static async Task<string?> Ask(string address)
    {
        try
        {
            using var client = new HttpClient(WebService.network, disposeHandler: false);
            using var reply = await client.GetAsync(address);
            if (reply.IsSuccessStatusCode) return S2ApiReturn.Parse(Json.ReadObject(await reply.Content.ReadAsStringAsync())).result.s2_id;
            Log.Warn($": HTTP Error: {(int)reply.StatusCode} {reply.ReasonPhrase}");
        }
        catch (Exception e) when (e is HttpRequestException or TaskCanceledException or ParseException or System.Text.Json.JsonException)
        {
            Log.Warn(": Error: " + e.Message);
        }
        return null;
    }

    /// <summary>Marks where its looks have met the building.</summary>
    public void DrawSelected(Template mark, SceneObject under)
    {
        if (checkedRaycast is null) return;
        foreach (var record in checkRecords.Where(record => record.hit))
            mark.Make(under).worldPosition = record.checkedPos + new Vector3(record.checkedDir == "Go" ? -0.1f : 0.1f, 0, 0);
    }
}
