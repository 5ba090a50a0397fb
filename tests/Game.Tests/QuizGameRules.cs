/*
 * Plays quizzes on a riddle lamp and checks boards, points, timing and the order of questions. Set
 * makes the lamp and its questions, Begin starts the quiz, and Pass lets time go by in small ticks
 * while AnswerChosen stands for the player's touch. After a choice the quiz goes through three
 * waits: checking, showing the result, and moving to the next question. The lengths passed are
 * chosen to land between these waits, so whoever changes the times in Set must change them too.
 * Special settings go between Set and Begin.
 */
namespace Streetlore.Tests;

/// <summary>Riddles whose answers are boards in the scene.</summary>
public class QuizGameRules : PropTest
{
    QuizGameController quiz = null!;

    /// <summary>
    /// Each text serves twice, as the question and as its wrong answers, one per line; the right
    /// answer is "yes" everywhere. So "no\n\nnever" makes four boards, one of them blank.
    /// </summary>
    void Set(params string[] questions)
    {
        var lamp = Content.Current["props/RiddleLamp"].Make(thing);
        quiz = lamp.Get<PropPart>()!.Scripts<PropPartMonoComponent>([]).OfType<QuizGameController>().First();
        quiz._questionPool = [.. questions.Select(wrong => new QuizGameQuestion { Question = wrong, CorrectAnswer = "yes",
            WrongAnswers = wrong })];
        (quiz._checkAnswerTime, quiz._endQuestionTime, quiz._nextQuestionTime) = (0.5f, 0.5f, 0.5f);
    }

    /// <summary>
    /// Setup comes before switching on, so the quiz knows its part when it starts; the short step
    /// lets the first question appear.
    /// </summary>
    void Begin()
    {
        quiz.Setup(part);
        quiz.owner.SetActive(true);
        game.Step(0.1f);
    }

    /// <summary>
    /// Drives the quiz by hand and then the game, 20 ticks to the second. A remainder counts as a
    /// whole tick: 0.12 seconds make 2.4 and so three ticks.
    /// </summary>
    void Pass(float seconds)
    {
        for (var i = 0; i < seconds * 20; i++)
        {
            quiz.OnUpdate(0.05f);
            game.Step(0.05f);
        }
    }

    static string Told(QuizGameAnswer answer) => answer._UiText.text;

    [Test]
    public void BoardsAreUsedAgainAndEmptyAnswersCount()
    {
        Set("no\n\nnever", "");
        Begin();
        // Answers are mixed on the boards, hence a comparison without order.
        Assert.That(quiz.Answers.Select(Told), Is.EquivalentTo(new[] { "yes", "no", "", "never" }));
        Assert.That(quiz.Answers.Select(answer => answer._answerCollider!.size.Y),
            Is.All.EqualTo(quiz.Answers[0]._UiBase.width * 0.008f).Within(3), "each is as wide as its board");
        var boards = quiz.Answers.ToList();
        quiz.AnswerChosen(quiz.RightAnswer);
        // Right after the choice no board can be touched any more; only the chosen one stays
        // visible.
        Assert.That(boards.Select(answer => (answer.IsActive, answer._UiAnswerGroup.alpha)),
            Is.EquivalentTo(new[] { (false, 1f), (false, 0), (false, 0), (false, 0) }));
        // 0.7 seconds lie past the check at 0.5 and before the end of the result at 1.0, so the
        // point is given and the bar still shown.
        Pass(0.7f);
        Assert.That((cAdventureScene.Instance.score, quiz.QuestionCorrectBar.owner.active), Is.EqualTo((1, true)));
        // Now 1.9 seconds have gone, more than the three waits together. The second question needs
        // two boards, takes the first two again and leaves the others off.
        Pass(1.2f);
        Assert.That(quiz.Answers, Is.EqualTo(boards[..2]));
        Assert.That(boards.Select(answer => answer.IsActive), Is.EqualTo(new[] { true, true, false, false }));
        Pass(60);
        Assert.That(quiz.RightAnswer, Is.Not.Null, "it has all the time in the world");
    }

    [Test]
    public void EachAnswerFliesItsOwnWay()
    {
        Set("no\nnever");
        quiz._isAnswerMoving = true;
        Begin();
        Assert.That(quiz.Answers.Select(answer => answer._paths[0].speed), Is.Unique);
        var board = quiz.Answers[0];
        Assert.That(quiz.Answers.Select(answer => answer.ParentObject.position.Y), Is.Unique.And.All.InRange(board._yPosRange.X, board._yPosRange.Y));
        // Taken from the colliders and not from the pictures, since what the player touches has to
        // fly along.
        var places = quiz.Answers.Select(answer => answer._answerCollider!.owner.worldPosition).ToList();
        Pass(0.5f);
        Assert.That(quiz.Answers.Zip(places, (answer, place) => answer._answerCollider!.owner.worldPosition == place), Is.All.False);
    }

    [Test]
    public void TimeThatRunsOutIsAWrongAnswer()
    {
        // One of two seconds gives a half-full bar. At 2.7 the time is up and the check of 0.5 is
        // over, but the result still shows, so the part has heard nothing yet; at 4.2 the quiz has
        // ended without a point.
        Set("no");
        (quiz._answerTime, quiz._quizEndText, quiz._quizEndMsgToPropPart) = (2, "", "over");
        Begin();
        Pass(1);
        Assert.That(quiz.QuestionTimeBar.fill, Is.EqualTo(0.5f).Within(0.06f));
        Pass(1.7f);
        Assert.That((quiz.QuestionWrongBar.owner.active, quiz.Answers.All(answer => answer._UiAnswerGroup.alpha == 0),
            part.monoMessageToPart), Is.EqualTo((true, true, (string?)null)));
        Pass(1.5f);
        Assert.That((part.monoMessageToPart, quiz.QuestionUI.active, cAdventureScene.Instance.score), Is.EqualTo(("over", false, 0)));
    }

    /// <summary>Whoever switches it off and on again must not be paid twice, and finds the open question again.</summary>
    [Test]
    public void AChoiceIsJudgedOnce()
    {
        Set("no", "never");
        Begin();
        var open = quiz._currentQuestion;
        quiz.owner.SetActive(false);
        Pass(0.5f);
        quiz.owner.SetActive(true);
        Assert.That((quiz._currentQuestion, quiz.RightAnswer is null), Is.EqualTo((open, false)));
        quiz.AnswerChosen(quiz.RightAnswer!);
        // The different waits make the switching fall into different moments of the judging; one
        // point, and a new question at the end, show that it was neither repeated nor stuck.
        foreach (var wait in new[] { 0.2f, 0.7f, 1.2f })
        {
            quiz.owner.SetActive(false);
            quiz.owner.SetActive(true);
            Pass(wait);
        }
        Assert.That((cAdventureScene.Instance.score, quiz._currentQuestion == open), Is.EqualTo((1, false)));
    }

    [TestCase(false, "a b c d")]
    [TestCase(true, null)]
    public void QuestionsComeInTheirOrderOrMixed(bool isMixed, string? order)
    {
        Set("a", "b", "c", "d");
        quiz._isRandomQuestion = isMixed;
        (quiz._checkAnswerTime, quiz._endQuestionTime, quiz._nextQuestionTime) = (0, 0, 0);
        // A fixed seed set before Begin, because the first question is already drawn there; it
        // makes the mixed order the same in every run.
        Chance.source = new(1);
        Begin();
        var asked = new List<string>();
        for (var i = 0; i < 4; i++)
        {
            asked.Add(quiz._currentQuestion!.Question);
            // No answer at all counts as a choice too and moves the quiz on.
            quiz.AnswerChosen(null);
            Pass(0.3f);
        }
        Assert.That(asked, Is.EquivalentTo(new[] { "a", "b", "c", "d" }));
        Assert.That(string.Join(" ", asked), order is null ? Is.Not.EqualTo("a b c d") : Is.EqualTo(order));
    }

    [Test]
    public void ARepeatedQuizNeverEnds()
    {
        Set("a");
        (quiz._isRepeatQuestion, quiz._checkAnswerTime, quiz._endQuestionTime, quiz._nextQuestionTime) = (true, 0, 0, 0);
        Begin();
        var places = new HashSet<int>();
        for (var i = 0; i < 20; i++)
        {
            places.Add(quiz.Answers.ToList().IndexOf(quiz.RightAnswer!));
            quiz.AnswerChosen(null);
            Pass(0.3f);
        }
        // With two boards the right answer must have stood on both; a draw that leaves out the
        // last place would give one.
        Assert.That((quiz.RightAnswer is not null, places.Count), Is.EqualTo((true, 2)), "the right one may also stand last");
    }
}
