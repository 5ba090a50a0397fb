using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Small helpers that every screen reaches for.</summary>
public static partial class CustomExtensions
{
    /// <summary>The words for a key in the player's language: the server's, else the built-in ones, else the key.</summary>
    public static string Tr(this string key)
        => ServerText?.Invoke(key) is { Length: > 0 } text && text != key ? text : LocalizationService.Tr(key);

    /// <summary>Asks the server's own texts; none while nobody has them.</summary>
    public static Func<string, string?>? ServerText;

    public static bool IsEmpty(this string? text) => string.IsNullOrEmpty(text);
    public static bool NotEmpty(this string? text) => !string.IsNullOrEmpty(text);

    // ---- rectangles on a canvas

    public static Vector2 SetX(this Vector2 v, float x) => v with { X = x };
    public static Vector2 SetY(this Vector2 v, float y) => v with { Y = y };
    public static Vector2 GetSize(this CanvasRect rect) => new(rect.width, rect.height);
    public static float GetWidth(this CanvasRect rect) => rect.width;
    public static float GetHeight(this CanvasRect rect) => rect.height;
    public static void SetSize(this CanvasRect rect, float width, float height) => rect.sizeDelta = new(width, height);
    public static void SetWidth(this CanvasRect rect, float width) => rect.sizeDelta = new(width, rect.height);
    public static void SetHeight(this CanvasRect rect, float height) => rect.sizeDelta = new(rect.sizeDelta.X, height);

    // ---- objects

    public static T AddAndGetComponent<T>(this Behaviour beside) where T : Behaviour, new() => beside.owner.AddAndGetComponent<T>();
    public static T AddAndGetComponent<T>(this SceneObject thing) where T : Behaviour, new() => thing.Get<T>() ?? thing.Add<T>();
    public static void RemoveComponent<T>(this Behaviour beside) where T : Behaviour { if (beside.owner.Get<T>() is { } found) beside.owner.Remove(found); }
    public static bool IsDestroyed(this SceneObject? thing) => thing is not null && !thing.IsAlive();

    public static void SetLayer(this SceneObject thing, int layer, bool recursively = true)
    {
        thing.layer = layer;
        if (!recursively) return;
        foreach (var child in thing.children) child.SetLayer(layer);
    }

    public static void EnsureListHaveEnoughItems<T>(this List<T> list, int count) where T : Behaviour => WidgetList.Grow(list, count);

    public static void HideAllListItems<T>(this List<T> list, int count = -1) where T : Behaviour
    {
        for (var i = Math.Max(0, count); i < list.Count; i++) list[i].owner.SetActive(false);
    }

    // ---- lists

    public static void Shuffle<T>(this IList<T> list)
    {
        for (var n = list.Count; n > 1;)
        {
            var k = Chance.Next(n--);
            (list[k], list[n]) = (list[n], list[k]);
        }
    }

    public static List<List<T>> Split<T>(this List<T> list, int number)
        => list.Count == 0 ? [] : number <= 0 ? [[.. list]] : [.. list.Chunk(number).Select(chunk => chunk.ToList())];

    // ---- time in words

    public static string ToDateString(this DateTime date) => date.ToString("yyyy-MM-dd");
    public static string ToDateString(this DateTime? date) => date?.ToDateString() ?? "";
    public static string ToDateTimeString(this DateTime date) => date.ToString("yyyy-MM-dd - HH:mm");

    public static string DurationToString(this int minutes)
        => (minutes >= 60 ? $"{minutes / 60}{"hour".Tr()}" : "") + (minutes % 60 > 0 ? $"{minutes % 60}{"minute".Tr()}" : "");

    public static string DurationToString2(this int minutes) => $"{minutes / 60:00}:{minutes % 60:00}:00";
    public static string DurationToString3(this int seconds) => $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";
}

/// <summary>The one source of random numbers; tests set it.</summary>
public static class Chance
{
    public static Random source = new();

    public static int Next(int below) => source.Next(below);
    public static int Range(int low, int below) => source.Next(low, Math.Max(low + 1, below));
    public static float Range(float low, float high) => low + source.NextSingle() * (high - low);
    public static T Of<T>(IReadOnlyList<T> list) => list[source.Next(list.Count)];
}
