/*
 * Fills one layout anew at each Show: parts whose words or address are empty are switched off, and
 * the callback is kept until OnPressMainButton runs it.
 */
namespace Streetlore;

/// <summary>Something to celebrate or to read, with a picture and one button.</summary>
public sealed class NewPopupUI : BasePopupUI<NewPopupUI>
{
    public SceneObject closeButton = null!;
    public Text titleText = null!, contentText = null!, mainButtonText = null!;
    public CustomRawImage image = null!;

    Action? mainButtonCallback;

    public void Show(string? title, string? content, string? mainButton, Action? mainButtonCallback, bool withCloseButton)
        => Show(title, content, null, mainButton, mainButtonCallback, withCloseButton);

    public void Show(string? title, string? content, string? imageUrl, string? mainButton, Action? mainButtonCallback, bool withCloseButton)
    {
        this.mainButtonCallback = mainButtonCallback;
        Show(0.3f);
        titleText.Say(title);
        titleText.owner.parent!.SetActive(title.NotEmpty());        // no empty sign
        contentText.Say(content);
        image.owner.SetActive(imageUrl.NotEmpty());
        if (imageUrl.NotEmpty()) image.SetImageUrl(imageUrl);
        var button = mainButtonText.owner.parent!;
        button.SetActive(mainButton.NotEmpty());
        // With no close button, Escape presses the main button as well. The flag is set on both
        // paths, or the value of an earlier Show would linger.
        button.Get<KeyButton>()!.leadsOn = !withCloseButton;
        mainButtonText.text = mainButton ?? "";
        closeButton.SetActive(withCloseButton);
    }

    public void OnPressClose() => Hide(0.3f);
    /// <summary>
    /// Only runs the callback and does not hide the popup, so a callback that is to end it must do
    /// that itself.
    /// </summary>
    public void OnPressMainButton() => mainButtonCallback?.Invoke();
}
