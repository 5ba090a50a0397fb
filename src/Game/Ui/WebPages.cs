using System.Numerics;

namespace Streetlore;

/// <summary>
/// A page of the web within a screen: it says whose it is, and opens beside the game in the browser that the player knows.
/// </summary>
public sealed class Webview : Behaviour
{
    public Text addressText = null!;
    public SceneObject globe = null!;
    public CustomRawImage image = null!;
    string? url;

    /// <summary>Made anew for each page, filling the object that it is put into.</summary>
    /// <param name="picture">Of what the page is about; else it is a globe.</param>
    public static Webview Open(SceneObject inside, string? url, string? picture = null)
    {
        var page = Content.Current[nameof(Webview)].Make<Webview>(inside);
        page.Load(url);
        page.globe.SetActive(picture.IsEmpty());
        page.image.owner.SetActive(picture.NotEmpty());
        if (picture.NotEmpty()) page.image.SetImageUrl(picture);
        return page;
    }

    public void Load(string? url)
    {
        this.url = url;
        addressText.text = Common.IsOurPage(url) ? "WebviewUI__own".Tr() : Uri.TryCreate(url, UriKind.Absolute, out var page) ? page.Host : "";
    }

    public void OnPressOpen() => Common.OpenUrl(url);
}

/// <summary>A page of the web with a way back below it.</summary>
public sealed class WebviewUI : BaseUI<WebviewUI>
{
    const float RoomBelow = 70;

    /// <summary>Where the page lies, and the room that it takes.</summary>
    public SceneObject webviewObject = null!;
    public CanvasRect webviewRef = null!;
    Webview? webview;

    public void Show(string? url)
    {
        foreach (var place in (CanvasRect[])[webviewObject.rect!, webviewRef])
            place.SetBottom(Common.GetSafeAreaBottomHeight() + RoomBelow);
        Show(0.3f);
        Close();
        webview = Webview.Open(webviewObject, url);
    }

    void Close()
    {
        if (webview.IsAlive()) webview.owner.Destroy();
        webview = null;
    }

    public override void Hide(float sec)
    {
        Close();
        base.Hide(sec);
    }
}
