namespace Streetlore;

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
