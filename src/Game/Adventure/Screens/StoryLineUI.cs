namespace Streetlore;

/// <summary>A line of the story over the play, in the place of the goals. Nobody has to press anything, and it covers no button.</summary>
public sealed class StoryLineUI : BaseUI<StoryLineUI>
{
    const float Seconds = 2.5f, SecondsPerLetter = 0.05f, SecondsPerCharacter = 0.14f;

    public Text nameText = null!, lineText = null!;
    Routine? _leaves;

    public void Tell(mStageStoryLine line)
    {
        var (name, words) = (line.speaker.GetValue() ?? "", line.text.GetValue() ?? "");
        nameText.owner.SetActive(name.NotEmpty());
        (nameText.text, lineText.text) = (name, words);
        Show(0.3f);
        _leaves?.Stop();
        _leaves = StartRoutine(Leave(words.Length));
    }

    System.Collections.IEnumerator Leave(int letters)
    {
        var one = LocalizationService.lang == LocalizationService.LanguageType.zh ? SecondsPerCharacter : SecondsPerLetter;
        yield return Wait.Seconds(Seconds + letters * one);
        Hide(0.4f);
    }
}
