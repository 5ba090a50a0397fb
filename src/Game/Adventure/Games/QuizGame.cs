/*
 * Leads through a quiz, and through pages of information around it. Switching the quiz on starts
 * the NextQuestion routine, which puts a question, shows its answers a frame later and then waits.
 * A hit board or the timer calls AnswerChosen, which locks the boards and starts NextQuestion
 * again; that run first judges and clears the old question, then puts the next one or ends the
 * quiz. The pages work apart from this, with one page shown at a time. Both controllers need Setup
 * first, and tell their prop part by a message when they are done.
 */
using System.Collections;

namespace Streetlore;

/// <summary>All texts may be names of translations.</summary>
[Record]
public sealed class QuizGameQuestion
{
    /// <summary>
    /// WrongAnswers holds all wrong ones in one text, which is split at the controller's separator
    /// after translation.
    /// </summary>
    public string Question = "", CorrectAnswer = "", WrongAnswers = "";
}

/// <summary>
/// Asks one question after the other; the answers hang or fly about, and are chosen by hitting them.
/// It begins whenever its object is switched on, which its prop does once it is set up.
/// </summary>
public sealed class QuizGameController : PropPartMonoComponent
{
    const int Shuffles = 10;

    public Template AnswerTemplate = null!;
    public SceneObject AnswerParent = null!, QuestionUI = null!;
    public CanvasRect QuestionPanel = null!, QuestionCorrectBar = null!, QuestionWrongBar = null!;
    public Text QuestionText = null!;
    public Image QuestionTimeBar = null!;
    /// <summary>How much wider than the panel the bars of the result are.</summary>
    public float _padding;
    public string _quizEndText = "", _quizEndMsgToPropPart = "";
    /// <summary>
    /// With _isRepeatQuestion questions are drawn but not taken out, so a pool that has any never
    /// runs empty and the quiz goes on.
    /// </summary>
    public bool _isRandomQuestion, _isRepeatQuestion, _isAnswerMoving;
    /// <summary>Seconds for each answer; 0 sets no limit.</summary>
    public float _answerTime;
    /// <summary>
    /// In order: the pause between choosing and the verdict, the time the verdict is shown, and the
    /// gap before the next question.
    /// </summary>
    public float _checkAnswerTime = 1, _endQuestionTime = 1.5f, _nextQuestionTime = 0.5f;
    public char _answerSeparator = '\n';
    public List<QuizGameQuestion> _questionPool = [];

    /// <summary>
    /// Boards are kept and used again. Answer i of the current question is at place i of this list,
    /// which the indices below rely on; boards from _answerCount on are left over from longer
    /// questions.
    /// </summary>
    readonly List<QuizGameAnswer> _answerObjList = [];
    List<QuizGameQuestion> _currentQuestionPool = [];
    cPropPart _propPart = null!;
    /// <summary>
    /// _isToBeJudged goes on with a choice and off with the verdict, so a run of NextQuestion that
    /// starts in between still judges, and one after it doesn't judge twice.
    /// </summary>
    bool _isAnswerTimeLimit, _isWaitingForAnswer, _isToBeJudged;
    float _currentAnswerTimer;
    /// <summary>
    /// A chosen index of -1 means that no board was chosen, as when time runs out.
    /// </summary>
    int _currentAnswerIndex, _chosenAnswerIndex = -1, _answerCount;

    public QuizGameQuestion? _currentQuestion { get; private set; }
    public IReadOnlyList<QuizGameAnswer> Answers => _answerObjList[.._answerCount];
    /// <summary>The right one, while somebody may choose.</summary>
    public QuizGameAnswer? RightAnswer => _isWaitingForAnswer ? _answerObjList[_currentAnswerIndex] : null;

    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        _isAnswerTimeLimit = _answerTime != 0;
        QuestionTimeBar.fill = 1;
        QuestionUI.SetActive(false);
        SetupQuestionPool();
    }

    public override void OnUpdate(float deltaTime) { if (isOn) UpdateQuestionTimer(deltaTime); }
    protected override void Enabled() => StartQuiz();

    public void StartQuiz()
    {
        QuestionUI.SetActive(true);
        if (!_isWaitingForAnswer) StartRoutine(NextQuestion());        // an open question is still open
    }

    /// <summary>Each pass moves every question to another place.</summary>
    void SetupQuestionPool()
    {
        // A copy, because asked questions are taken out of it while _questionPool stays whole.
        _currentQuestionPool = [.. _questionPool];
        if (!_isRandomQuestion) return;
        for (var pass = 0; pass < Shuffles; pass++)
            for (var i = 0; i < _currentQuestionPool.Count - 1; i++)
            {
                // Draws from the places after i only: with four questions and i at 1, j is 2 or 3.
                var j = i + 1 + Chance.Next(_currentQuestionPool.Count - i - 1);
                (_currentQuestionPool[i], _currentQuestionPool[j]) = (_currentQuestionPool[j], _currentQuestionPool[i]);
            }
    }

    IEnumerator NextQuestion()
    {
        // Null only before the first question, when there is nothing to judge or clear.
        if (_currentQuestion is not null)
        {
            if (_isToBeJudged)
            {
                yield return Wait.Seconds(_checkAnswerTime);
                CheckAnswer();
                yield return Wait.Seconds(_endQuestionTime);
            }
            EndQuestion();
            yield return Wait.Seconds(_nextQuestionTime);
        }
        if (_currentQuestionPool.Count == 0)
        {
            EndQuiz();
            yield break;
        }
        _currentQuestion = ChooseQuestion();
        SetQuestionAndAnswer(_currentQuestion);
        yield return null;                                  // now the boards know how wide they are
        ResizeCorrectWrongUI();
        ResizeColliders();
        ToggleAnswerObject(true);
        // Comes last, so the time for the answer runs only once the boards can be seen.
        _isWaitingForAnswer = true;
    }

    QuizGameQuestion ChooseQuestion()
    {
        // The same question may come twice in a row. Both ways need a pool that isn't empty, which
        // NextQuestion has checked.
        if (_isRepeatQuestion) return Chance.Of(_currentQuestionPool);
        var first = _currentQuestionPool[0];
        _currentQuestionPool.RemoveAt(0);
        return first;
    }

    void SetQuestionAndAnswer(QuizGameQuestion question)
    {
        QuestionText.text = question.Question.Tr();
        (_currentAnswerTimer, QuestionTimeBar.fill) = (_answerTime, 1);
        var answers = question.WrongAnswers.Tr().Split(_answerSeparator).ToList();
        // With three wrong answers the right one goes to any place from 0 to 3, so it can also be
        // the last.
        answers.Insert(_currentAnswerIndex = Chance.Next(answers.Count + 1), question.CorrectAnswer.Tr());
        _answerCount = answers.Count;
        // Frees every board first, so that the search below hands them out from the start of the
        // list and answer i gets board i.
        foreach (var answer in _answerObjList) answer.ToggleActive(false);
        foreach (var (i, answer) in answers.Index()) GetAnswerObject().SetAnswer(answer, i);
    }

    QuizGameAnswer GetAnswerObject()
    {
        if (_answerObjList.Find(answer => !answer.IsActive) is { } free) return free;
        // A new board goes to the end of the list, which keeps its place equal to the answer's
        // index.
        var made = AnswerTemplate.Make(AnswerParent).FirstWithin<QuizGameAnswer>()!;
        made.Setup(this, _isAnswerMoving);
        _answerObjList.Add(made);
        return made;
    }

    void ResizeCorrectWrongUI()
    {
        var size = QuestionPanel.GetSize() + new System.Numerics.Vector2(_padding, 0);
        QuestionCorrectBar.SetSize(size);
        QuestionWrongBar.SetSize(size);
    }

    void ResizeColliders() { foreach (var answer in Answers) answer.ResizeCollider(); }
    void ToggleAnswerObject(bool isEnable) { foreach (var answer in Answers) answer.ToggleVisible(isEnable); }

    void UpdateQuestionTimer(float deltaTime)
    {
        // Without a limit _answerTime is 0, and leaving here also avoids dividing by it.
        if (!_isAnswerTimeLimit || !_isWaitingForAnswer) return;
        _currentAnswerTimer -= deltaTime;
        // With 3 of 10 seconds left the bar is at 0.3. The last step may fall below zero, hence
        // the clamp.
        QuestionTimeBar.fill = Math.Clamp(_currentAnswerTimer / _answerTime, 0, 1);
        if (_currentAnswerTimer <= 0) AnswerChosen(null);
    }

    /// <summary>Nobody chooses any more. None means that time is up.</summary>
    public void AnswerChosen(QuizGameAnswer? chosenAnswer)
    {
        // Stays -1 unless the loop finds the chosen board. The chosen one remains visible for the
        // verdict while the others vanish.
        _chosenAnswerIndex = -1;
        _isToBeJudged = true;
        _isWaitingForAnswer = false;
        foreach (var (i, answer) in Answers.Index())
        {
            answer.ToggleActive(false);
            answer.ToggleVisible(answer == chosenAnswer);
            if (answer == chosenAnswer) _chosenAnswerIndex = i;
        }
        if (isOn) StartRoutine(NextQuestion());            // else when it is switched on again
    }

    void CheckAnswer()
    {
        // The right index is never negative, so running out of time counts as wrong.
        var isRight = _currentAnswerIndex == _chosenAnswerIndex;
        (_isToBeJudged, QuestionTimeBar.fill) = (false, 0);
        (isRight ? QuestionCorrectBar : QuestionWrongBar).owner.SetActive(true);
        SoundManager.Play2DSound(isRight ? "Audio/QuizRight" : "Audio/QuizWrong");
        if (isRight) cAdventureScene.Gain(1);
    }

    void EndQuestion()
    {
        if (_chosenAnswerIndex >= 0) _answerObjList[_chosenAnswerIndex].ToggleVisible(false);
        QuestionCorrectBar.owner.SetActive(false);
        QuestionWrongBar.owner.SetActive(false);
    }

    void EndQuiz()
    {
        (QuestionText.text, QuestionTimeBar.fill) = (_quizEndText.Tr(), 1);
        // The panel stays only if there is a closing text to read.
        QuestionUI.SetActive(_quizEndText != "");
        if (_quizEndMsgToPropPart != "") _propPart.monoMessageToPart = _quizEndMsgToPropPart;
    }
}

/// <summary>Pages to leaf through before or after a game, the rules for example.</summary>
public sealed class QuizGameInfoController : PropPartMonoComponent
{
    public string _displayEndMsgToPropPart = "";
    public SceneObject _mainUI = null!, _previousButton = null!, _nextButton = null!;
    public List<SceneObject> _pages = [];
    cPropPart _propPart = null!;

    public int _currentPageIndex { get; private set; }

    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        _mainUI.SetActive(false);
        foreach (var page in _pages) page.SetActive(false);
    }

    public override void OnUpdate(float deltaTime) { }
    protected override void Enabled() => StartDisplay();

    public void StartDisplay()
    {
        _mainUI.SetActive(true);
        ShowPage(0);
        ToggleNavButton();
    }

    public void TurnPage(int direction)
    {
        Log.Note($"TurnPage: {direction}");
        ShowPage(_currentPageIndex + direction);
        ToggleNavButton();
    }

    void ShowPage(int pageIndex)
    {
        // A page outside the range is ignored, so turning beyond either end keeps the current one.
        if (pageIndex < 0 || pageIndex >= _pages.Count) return;
        // Off before on: when the display starts on the page that is current already, the other
        // order would leave it hidden.
        _pages[_currentPageIndex].SetActive(false);
        _pages[_currentPageIndex = pageIndex].SetActive(true);
    }

    void ToggleNavButton()
    {
        Allow(_previousButton, _currentPageIndex != 0);
        Allow(_nextButton, _currentPageIndex + 1 != _pages.Count);

        static void Allow(SceneObject thing, bool isUsable)
        {
            // A button stays in view but can't be pressed; a thing without one is hidden instead.
            if (thing.Get<Button>() is { } button) button.interactable = isUsable;
            else thing.SetActive(isUsable);
        }
    }

    public void EndPage() => EndDisplay();

    void EndDisplay()
    {
        _mainUI.SetActive(false);
        if (_displayEndMsgToPropPart != "") _propPart.monoMessageToPart = _displayEndMsgToPropPart;
    }
}

/// <summary>Marks a page.</summary>
public sealed class QuizGameInfoPage : Behaviour;
