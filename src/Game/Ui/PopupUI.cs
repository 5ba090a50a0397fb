using System.Numerics;

namespace Streetlore;

/// <summary>A question with a title, a description and as many buttons as there are answers.</summary>
public sealed class PopupUI : BaseUI<PopupUI>
{
    public Image? errorIcon;
    public Text titleText = null!, descriptionText = null!;
    public List<CustomTextButton> buttons = [];
    public SceneObject sign = null!, buttonRow = null!, buttonStack = null!, closeButton = null!;
    public SceneObject popupPanel = null!;

    Action? _closed;

    public sealed record ActonButtonData(string text, Action? callback = null);

    public void Show(string title, string description, List<ActonButtonData> actions, bool withCloseButton, Action? closed = null)
    {
        Show(0.3f);
        _closed = closed;
        errorIcon?.owner.SetActive(false);
        titleText.text = title;
        sign.SetActive(title != "");
        descriptionText.text = description;
        descriptionText.owner.SetActive(description != "");
        var (place, other) = actions.Count > 2 ? (buttonStack, buttonRow) : (buttonRow, buttonStack);
        place.SetActive(true);
        other.SetActive(false);
        while (buttons.Count < actions.Count) buttons.Add(buttons[0].owner.Clone().Get<CustomTextButton>()!);
        for (var i = 0; i < buttons.Count; i++)
        {
            buttons[i].owner.SetParent(place);
            buttons[i].owner.SetActive(i < actions.Count);
            if (i >= actions.Count) continue;
            buttons[i].Show(this, actions[i]);
            buttons[i].text.owner.Wear(i == 0 && actions.Count > 1 ? "cancel" : "white");
        }
        closeButton.SetActive(withCloseButton);
        Grow(0.9f, 1);
    }

    public void OnPressClose()
    {
        Hide(0.3f);
        _closed?.Invoke();
        Grow(1, 1.1f);
    }

    void Grow(float from, float to)
        => Tween.Run(owner, from, to, 0.3f, size => popupPanel.scale = new Vector3(size, size, 1), Ease.InOutCubic);
}

/// <summary>A button with a label that closes its popup and then does what it is for.</summary>
public sealed class CustomTextButton : Behaviour
{
    public Text text = null!;

    PopupUI? _popup;
    Action? _callback;

    public void Show(PopupUI popup, PopupUI.ActonButtonData data)
    {
        (_popup, _callback) = (popup, data.callback);
        text.text = data.text;
    }

    public void OnPress()
    {
        _popup?.Hide(0.3f);
        _callback?.Invoke();
    }
}
