namespace Streetlore;

/// <summary>The words of a short film. A tap anywhere ends it.</summary>
public sealed class FilmUI : BaseUI<FilmUI>
{
    public SceneObject title = null!, speech = null!, curtain = null!, help = null!;
    public Text titleText = null!, nameText = null!, lineText = null!;
    public CustomRawImage helpImage = null!;
    Action? _skip;

    /// <summary>A name in large letters, and under it what its owner can't resist.</summary>
    public void Introduce(string? name, string? helps, Action skip)
    {
        Open(isTitle: true, skip);
        titleText.text = name ?? "";
        help.SetActive(helps.NotEmpty());
        if (helps.NotEmpty()) helpImage.SetItemImage(helps);
    }

    public void Tell(mStageStoryLine line, Action skip)
    {
        Open(isTitle: false, skip);
        (nameText.text, lineText.text) = (line.speaker.GetValue() ?? "", line.text.GetValue() ?? "");
    }

    void Open(bool isTitle, Action skip)
    {
        _skip = skip;
        Show(0);
        title.SetActive(isTitle);
        speech.SetActive(!isTitle);
        curtain.SetActive(!isTitle);
    }

    public void OnPress() => _skip?.Invoke();
}
