namespace Streetlore;

/// <summary>A picture with one button. Both may lead somewhere.</summary>
public sealed class BannerUI : BasePopupUI<BannerUI>
{
    public CustomRawImage image = null!;
    public Text buttonText = null!;

    mBanner data = null!;
    Action? onPressImage, onPressButton;

    /// <summary>The next one is a banner of its own, and this one may still be leaving.</summary>
    public static void Forget()
    {
        if (HasInstance) Instance.Hide(0.3f);
        ForgetInstance();
    }

    public void Show(mBanner data, Action? onPressImage, Action? onPressButton)
    {
        (this.data, this.onPressImage, this.onPressButton) = (data, onPressImage, onPressButton);
        Show(0.3f);
        image.SetUrl(data.image?.url?.GetValue());
        buttonText.text = data.button?.text?.GetValue() ?? "";
    }

    public void OnPressImage() => Follow(data.image?.action, data.image?.closeAfterPress, onPressImage);
    public void OnPressButton() => Follow(data.button?.action, data.button?.closeAfterPress, onPressButton);

    void Follow(mActionData? action, bool? closes, Action? then)
    {
        Common.HandleActionData(action);
        if (closes == true) Hide(0.3f);
        then?.Invoke();
    }
}

/// <summary>One picture, as large as it goes.</summary>
public sealed class ImageUI : BaseUI<ImageUI>
{
    public Text titleText = null!, contentText = null!;
    public CustomRawImage image = null!;

    public void Show(string title, string? content, string? imageUrl)
    {
        Show(0.3f);
        titleText.text = title;
        contentText.owner.parent!.SetActive(content.NotEmpty());
        contentText.text = content ?? "";
        image.SetUrl(imageUrl);
    }
}
