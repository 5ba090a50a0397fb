/*
 * Asks one question drawn from the playground's custom data and judges the tapped answer. Messages
 * from the prop drive SimplePropComponent_QuizSystem: set up, show the question, show the answers,
 * show the result, hide all. A tap on an AHQuizAnswer comes back through a callback, waits a
 * moment and is then judged, and the prop is told right or wrong. Boards keep the raw text for
 * comparing and translate just what they display.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>The questions of a playground.</summary>
public sealed class mPlaygroundQuizData : mRecord<mPlaygroundQuizData>
{
    public string? title, description;
    public List<PlaygroundQuizQNA> qnas = [];
}

public sealed class PlaygroundQuizQNA : mRecord<PlaygroundQuizQNA>
{
    public string? question, correctAnswer;
    public List<string?> otherAnswers = [];
}

/// <summary>One question at a time, answered by a tap. The prop's statuses say when to ask, and hear how it went.</summary>
public sealed class SimplePropComponent_QuizSystem : SimplePropComponent
{
    const float Fade = 0.3f;
    public AHQuizQuestion _ahQuizQuestion = null!;
    public List<AHQuizAnswer> _ahQuizAnswers = [];
    /// <summary>
    /// Seconds between the tap and the verdict.
    /// </summary>
    public float _waitTimeForSelected = 0.5f;
    /// <summary>Words of the prop, and what they make it do.</summary>
    public string _msg_setup = "msg_setup", _msg_show_question = "msg_show_question", _msg_show_answers = "msg_show_answers";
    public string _msg_show_selected = "msg_show_selected", _msg_show_correct = "msg_show_correct";
    public string _msg_show_hide_all = "msg_show_hide_all";
    /// <summary>Words to the prop.</summary>
    public string _prop_msg_correct = "prop_msg_correct", _prop_msg_wrong = "prop_msg_wrong";

    mPlaygroundQuizData? _quizData;
    PlaygroundQuizQNA? _current;
    /// <summary>
    /// Empty means that nothing has been picked for this question.
    /// </summary>
    string _currentSelectedAnswer = "";

    public override void Setup(SimpleProp simpleProp)
    {
        base.Setup(simpleProp);
        BattleUI.Here?.battleControl.Hidden();
        var data = cAdventureHereInformation.Here?.playgroundData?.customData.Get<JsonObject>("playgroundQuizData");
        // An empty object counts as no quiz. Then there is no question, and the setup below leaves
        // the boards untouched.
        _quizData = data is { Count: > 0 } ? mPlaygroundQuizData.Parse(data) : null;
        SetupQuestionAndAnswers();
    }

    public override void OnRecevieMsg(string msg)
    {
        // The words are fields, so a prop can use others. A message that matches none of them is
        // ignored.
        if (msg == _msg_setup) SetupQuestionAndAnswers();
        else if (msg == _msg_show_question) ShowQuestion();
        else if (msg == _msg_show_answers) ShowAnswers();
        else if (msg == _msg_show_selected) ShowSelectedAnswer();
        else if (msg == _msg_show_correct) ShowCorrectAnswer();
        else if (msg == _msg_show_hide_all) HideAll();
    }

    public void SetupQuestionAndAnswers()
    {
        // Drawn anew at each setup, so the same question may come up again.
        _current = _quizData?.qnas is { Count: > 0 } all ? Chance.Of(all) : null;
        _currentSelectedAnswer = "";
        if (_current is null) return;
        // A new list, so the shuffling leaves the record's own order alone.
        var choices = _current.otherAnswers.Select(answer => answer ?? "").ToList();
        // Shuffled twice for two reasons: first to draw random wrong answers, then so that the
        // right one doesn't stay last. With four boards and five wrong answers, three of the five
        // join the right one.
        choices.Shuffle();
        choices = [.. choices.Take(_ahQuizAnswers.Count - 1), _current.correctAnswer ?? ""];
        choices.Shuffle();
        // Boards beyond the choices get null and don't show. Four boards with two wrong answers
        // leave one hidden.
        foreach (var (i, place) in _ahQuizAnswers.Index()) place.Setup(choices.ElementAtOrDefault(i), OnGetAnswer);
        _ahQuizQuestion.Setup(_current.question ?? "");
    }

    public void ShowQuestion() => _ahQuizQuestion.Show(Fade);
    public void ShowAnswers() { foreach (var answer in _ahQuizAnswers) answer.Show(Fade); }

    public void HideAll()
    {
        _ahQuizQuestion.Hide(Fade);
        foreach (var answer in _ahQuizAnswers) answer.Hide(Fade);
    }

    public void OnGetAnswer(string answer)
    {
        // Stored before the wait, because ShowSelectedAnswer reads it from the field when the time
        // is up.
        _currentSelectedAnswer = answer;
        StartRoutine(WaitForCheckSelected());
    }

    IEnumerator WaitForCheckSelected()
    {
        yield return Wait.Seconds(_waitTimeForSelected);
        ShowSelectedAnswer();
    }

    public void ShowSelectedAnswer()
    {
        // The prop can ask for this before anybody has tapped. An empty pick counts as wrong but
        // marks no board.
        var isRight = _current is not null && _currentSelectedAnswer != "" && _currentSelectedAnswer == _current.correctAnswer;
        _simpleProp.OnReceivePropMessage(isRight ? _prop_msg_correct : _prop_msg_wrong);
        if (isRight) ShowCorrectAnswer();
        else if (_currentSelectedAnswer != "") Of(_currentSelectedAnswer)?.OnShowWrongAnswer();
        // The boards stay in sight, but no further tap is taken for this question.
        foreach (var answer in _ahQuizAnswers) answer.InteractionOff();
    }

    public void ShowCorrectAnswer() { if (_current?.correctAnswer is { } right) Of(right)?.OnShowCorrectAnswer(); }
    /// <summary>
    /// Compares raw texts, not translations. If two boards hold the same text, the first one is
    /// found.
    /// </summary>
    AHQuizAnswer? Of(string text) => _ahQuizAnswers.Find(answer => answer.Answer == text);

    public void PrintCustomData()
    {
        if (_quizData is not { } data) return;
        Log.Note($"title:{data.title}\ndescription:{data.description}");
        // The second Prepend ends up in front: question, right answer, then the others.
        foreach (var one in data.qnas) Log.Note(string.Join("\n", one.otherAnswers.Prepend(one.correctAnswer).Prepend(one.question)));
    }
}

/// <summary>A board that fades in and out, and takes touches only while it is there.</summary>
public abstract class QuizBoard : Behaviour
{
    public CanvasGroup canvasGroup = null!;
    public Text txt = null!;
    protected abstract bool HasText { get; }

    public void Show(float duration)
    {
        // Lets ShowAnswers call this on the whole row, while boards without text stay hidden and
        // can't be touched.
        if (!HasText) return;
        canvasGroup.FadeTo(1, duration);
        Touchable(true);
    }

    public void Hide(float duration)
    {
        // A duration of zero hides at once. The Setup methods use it so that new content isn't
        // seen before Show.
        if (duration > 0) canvasGroup.FadeTo(0, duration);
        else canvasGroup.alpha = 0;
        Touchable(false);
    }

    /// <summary>
    /// Both go together: a hidden board must neither react nor catch touches meant for what lies
    /// behind it.
    /// </summary>
    protected void Touchable(bool on) => canvasGroup.interactable = canvasGroup.blocksTouches = on;
}

public sealed class AHQuizQuestion : QuizBoard
{
    string _question = "";
    protected override bool HasText => _question != "";

    public void Setup(string question)
    {
        // Kept raw, because HasText decides by this and not by the translated text.
        _question = question;
        txt.text = question.ContentTr();
        Hide(0);
    }
}

public sealed class AHQuizAnswer : QuizBoard
{
    public Image selectedImg = null!, barImg = null!;
    public Animator? barAnim;
    public SKColor colorBarDefault = SKColors.White, colorTxtDefault = new(0x2E, 0x2A, 0x55);
    public SKColor colorCorrect = new(0x3D, 0xA3, 0x5C), colorWrong = new(0xE0, 0x4B, 0x4B);
    Action<string>? _callback;

    public string? Answer { get; private set; }
    protected override bool HasText => Answer.NotEmpty();

    /// <summary>
    /// The same board serves one question after another, so the colours, the fill and the animation
    /// of the last one are put back here.
    /// </summary>
    public void Setup(string? answer, Action<string> callback)
    {
        Answer = answer;
        _callback = callback;
        txt.text = answer?.ContentTr() ?? "";
        txt.color = colorTxtDefault;
        barImg.color = colorBarDefault;
        selectedImg.fill = 0;
        barAnim?.SetTrigger("idle");
        Hide(0);
    }

    public void InteractionOff() => Touchable(false);
    public void OnShowCorrectAnswer() => Mark(colorCorrect);
    public void OnShowWrongAnswer() => Mark(colorWrong);

    void Mark(SKColor color)
    {
        txt.color = barImg.color = color;
        barAnim?.SetTrigger("flash");
    }

    public void OnAnswerClick()
    {
        // The check on interactable turns away clicks on a hidden board or after the verdict.
        if (Answer is not { } answer || !canvasGroup.interactable) return;
        selectedImg.FillTo(1, 0.2f);
        _callback?.Invoke(answer);
    }
}
