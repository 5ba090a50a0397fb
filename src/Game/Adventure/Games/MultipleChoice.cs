/*
 * Runs a quiz on a board of tappable buttons. Setup reads and shuffles the questions and lays out
 * the first; the start button then opens the panel. A tap on a choice starts one of two blinking
 * routines, which ends in Next, and that lays out the following question or shows the score. The
 * same start button then begins a new round through Reset. isProcessingAnswer is held from the tap
 * until Next, so that one question takes one answer.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>A board that asks, and tells at the end how well one knows the town.</summary>
public sealed class Prop_MultipleChoiceController : PropPartMonoComponent
{
    const int Blinks = 3;
    const float BlinkSeconds = 0.3f;
    /// <summary>The answers come where one has pressed to start: the second half of a double click chooses none.</summary>
    const float DoubleClick = 0.35f;

    public Collider startButton = null!;
    public Text questionText = null!, scoreText = null!;
    /// <summary>
    /// The button at position i shows the choice at position i of the current question.
    /// </summary>
    public List<Collider> choiceButtons = [];
    /// <summary>If the record of the prop brings its own, they take the place of these.</summary>
    public List<mMultipleChoiceQuestion> questions = [];
    public SKColor correctColor = new(0, 255, 0), incorrectColor = new(255, 0, 0);

    SKColor originalColor = SKColors.White;
    SceneObject questionPanel = null!;
    bool isProcessingAnswer, isStarted;
    float _startedAt;

    public int currentQuestionIndex { get; private set; }
    public int score { get; private set; }

    Image ImageOf(int choice) => choiceButtons[choice].owner.FirstWithin<Image>()!;
    /// <summary>
    /// The mark is the second child of the owner of the button's image, so the order of the
    /// children there must be kept.
    /// </summary>
    SceneObject MarkOf(int choice) => ImageOf(choice).owner.children[1];
    SceneObject ScorePanel => scoreText.owner.parent!;

    public override void Setup(cPropPart partComponent)
    {
        if (partComponent.Prop.propBp.propData.customData.Get<JsonList>("questions") is { Count: > 0 } own)
            questions = own.ConvertAll(one => Read(one.AsDictionary()));
        ShuffleQuestions();
        questionPanel = questionText.owner.parent!.parent!;
        startButton.owner.GetOrAdd<TapReactor>().React += _ => OnStartButtonClicked();
        // The colour of the first button serves for all of them, and is read here before any
        // blinking can change it.
        if (choiceButtons.Count > 0) originalColor = ImageOf(0).color;
        // Each pass has its own i, so every handler keeps the index of its own button.
        foreach (var (i, button) in choiceButtons.Index()) button.owner.GetOrAdd<TapReactor>().React += _ => OnChoiceButtonClicked(i);
        SetupQuestions(0);
    }

    public override void OnUpdate(float deltaTime) { }

    static mMultipleChoiceQuestion Read(JsonObject dict) => new()
    {
        question = mLocaleText.From(dict.Get<JsonObject>("question")).GetValue(),
        choices = [.. mLocaleText.ParseAll(dict.Get<JsonList>("choices")).Select(choice => choice.GetValue())],
        correctAnswerIndex = dict.Get<int>("correctAnswerIndex"),
    };

    public void ShuffleQuestions() => questions.Shuffle();

    public void SetupQuestions(int index)
    {
        if (index >= questions.Count)
        {
            Log.Note("No more questions");
            return;
        }
        var asked = questions[index];
        // Shuffles positions instead of texts, so that the right answer can be followed. With
        // choices A, B, C, right answer 0 and order 2, 0, 1, the choices become C, A, B and the
        // right answer becomes 1, still A. Both are written back into the question, so a later
        // round can shuffle it again.
        var order = Enumerable.Range(0, asked.choices.Count).ToList();
        order.Shuffle();
        asked.choices = [.. order.Select(i => asked.choices[i])];
        asked.correctAnswerIndex = order.IndexOf(asked.correctAnswerIndex);
        questionText.text = asked.question ?? "";
        foreach (var (i, button) in choiceButtons.Index())
        {
            // Buttons beyond the number of choices are hidden, and come back when a later question
            // needs them.
            button.owner.SetActive(i < asked.choices.Count);
            if (i >= asked.choices.Count) continue;
            button.owner.FirstWithin<Text>()!.text = asked.choices[i] ?? "";
            // Also clears the colour that a wrong answer left on the right button.
            ImageOf(i).color = originalColor;
        }
    }

    public void OnStartButtonClicked()
    {
        startButton.owner.SetActive(false);
        ScorePanel.SetActive(false);
        questionPanel.SetActive(true);
        // The first round uses what Setup laid out; only later rounds need a reset.
        if (isStarted) Reset();
        isStarted = true;
        _startedAt = Host.Current.time;
    }

    public void Reset()
    {
        score = currentQuestionIndex = 0;
        isProcessingAnswer = false;
        ShuffleQuestions();
        SetupQuestions(0);
    }

    public void OnChoiceButtonClicked(int index)
    {
        // The last condition covers an empty list, and the time after the last question until
        // Reset.
        if (isProcessingAnswer || !isStarted || currentQuestionIndex >= questions.Count) return;
        if (Host.Current.time - _startedAt < DoubleClick) return;
        isProcessingAnswer = true;
        StartRoutine(index == questions[currentQuestionIndex].correctAnswerIndex ? BlinkCorrectAnswer(index) : BlinkIncorrectAnswer(index));
    }

    IEnumerator BlinkCorrectAnswer(int selectedIndex)
    {
        score++;
        SoundManager.Play2DSound("Audio/QuizRight");
        yield return Blink(selectedIndex, correctColor, MarkOf(selectedIndex));
        Next();
    }

    IEnumerator BlinkIncorrectAnswer(int selectedIndex)
    {
        // Unlike the selected button, the right one stays coloured without blinking until the next
        // layout; only its mark is taken away here.
        var right = questions[currentQuestionIndex].correctAnswerIndex;
        SoundManager.Play2DSound("Audio/QuizWrong");
        var isShown = right < choiceButtons.Count;          // there may be more choices than buttons
        if (isShown) ImageOf(right).color = correctColor;
        if (isShown) MarkOf(right).SetActive(true);
        yield return Blink(selectedIndex, incorrectColor, null);
        if (isShown) MarkOf(right).SetActive(false);
        Next();
    }

    IEnumerator Blink(int choice, SKColor color, SceneObject? mark)
    {
        var image = ImageOf(choice);
        var before = image.color;
        // Six steps of 0.3 seconds, 1.8 in all. Even steps show the colour and mark, odd ones undo
        // them, so the last step leaves the button as it was.
        for (var i = 0; i < Blinks * 2; i++)
        {
            image.color = i % 2 == 0 ? color : before;
            mark?.SetActive(i % 2 == 0);
            yield return Wait.Seconds(BlinkSeconds);
        }
    }

    void Next()
    {
        isProcessingAnswer = false;
        // The index moves on first. After the last of 3 questions it is 3, which makes
        // OnChoiceButtonClicked ignore taps while the score shows.
        if (++currentQuestionIndex < questions.Count) SetupQuestions(currentQuestionIndex);
        else ShowScore();
    }

    public void ShowScore()
    {
        scoreText.text = $"{score}/{questions.Count}";
        ScorePanel.SetActive(true);
        startButton.owner.FirstWithin<Text>()!.text = "Quiz__restart".Tr();
        startButton.owner.SetActive(true);
        questionPanel.SetActive(false);
    }
}
