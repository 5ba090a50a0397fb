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

/// <summary>Small lessons, each shown once. Play waits for the reader.</summary>
public sealed class TipsUI : BaseUI<TipsUI>
{
    public CustomRawImage image = null!;
    public Text contentText = null!, buttonText = null!;
    public SceneObject webviewObject = null!;

    Webview? webview;
    List<mTip> tips = [];
    List<string> tipsNames = [];
    int index;
    bool _isRead;                                           // play waits

    /// <summary>More tips for somebody who still reads come behind the others.</summary>
    public void Show(List<mTip> tips, List<string> tipsNames)
    {
        if (!_isRead)
        {
            VogECS_Core.CallToPauseGameLogic();
            (this.tips, this.tipsNames, index, _isRead) = ([], [], 0, true);
        }
        this.tips.AddRange(tips);
        this.tipsNames.AddRange(tipsNames);
        Show(0.3f);
        ShowTip(index);
    }

    public void ShowTip(int index)
    {
        this.index = index;
        if (webview.IsAlive()) webview.owner.Destroy();
        var tip = tips[index];
        var page = tip.data?.webviewUrl;
        webviewObject.SetActive(page.NotEmpty());
        image.owner.parent!.SetActive(page.IsEmpty());
        if (page.NotEmpty()) webview = Webview.Open(webviewObject, page, tip.images.FirstOrDefault());
        else image.SetImageUrl(tip.images.FirstOrDefault());
        buttonText.text = (index < tips.Count - 1 ? "next_page" : "understand").Tr();
        contentText.text = tip.description.GetValue() ?? "";
    }

    public void OnPressClose()
    {
        if (index < tips.Count - 1) ShowTip(index + 1);
        else Hide(0.3f);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        if (!_isRead) return;
        _isRead = false;
        VogECS_Core.ResumeFromPauseGame();
        MarkAsSeen();
    }

    /// <summary>
    /// What has been read is not shown again until the player signs out. Tips about a permission come back as long as it is missing.
    /// </summary>
    void MarkAsSeen()
    {
        var seen = StorageService.GetString(StorageService.tips)!.Split(',', StringSplitOptions.RemoveEmptyEntries).ToList();
        foreach (var name in tipsNames)
        {
            if (tips.Exists(tip => tip.name == name && tip.permCheck)) continue;
            StorageService.SetBool(name, true);
            seen.Add(name);
        }
        StorageService.SetString(StorageService.tips, string.Join(',', seen));
    }
}
