namespace Streetlore;

/// <summary>Explains the page on which it lies, in words of the server. Some explanations open by themselves the first time.</summary>
public sealed class InfoButton : Behaviour
{
    public string key = "";
    mInfoData? data;

    protected override void FirstFrame()
    {
        data = ViewModel.HasInstance ? ViewModel.Instance.infoData?.Find(info => info.key == key) : null;
        var seen = StorageService.GetString(StorageService.infoUI)!.Split(',', StringSplitOptions.RemoveEmptyEntries);
        if (data?.autoPop != true || seen.Contains(key)) return;
        OnPress();
        if (!data.autoPopOnce) return;
        StorageService.SetBool(key, true);
        StorageService.SetString(StorageService.infoUI, string.Join(',', [.. seen, key]));
    }

    public void OnPress() { if (data is not null) InfoUI.Instance.Show(data); }
}
