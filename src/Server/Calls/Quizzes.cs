/*
 * Asks one question per star and day, and pays for a right answer from the next day on. Quizzes()
 * registers the routes: one shows today's question and the latest unredeemed one, one stores an
 * answer, one redeems it. They share the id that QuizId builds from star and day and DayOf reads
 * back. QuestionOf works out the question from the day, so only the given answer is stored with
 * the player.
 */
namespace Streetlore.Server;

// A question a day from each star. The answer comes the day after, and with it the gift.
partial class Calls
{
    int Day => (int)(CityTime.Date - DateTime.UnixEpoch).TotalDays;
    static string QuizId(Star star, int day) => $"{star.name}/{day}";

    void Quizzes()
    {
        On("GET /fans/playerQuizzes", ask =>
        {
            var star = StarById(ask.Query("fanID"));
            // Only answered quizzes are stored, right and wrong alike. Max over a nullable int
            // gives null instead of throwing when none is left.
            var open = ask.player.fans.GetValueOrDefault(star.name)?.quizzes
                .Where(entry => !entry.Value.redeemed && DayOf(entry.Key) < Day)
                .Max(entry => (int?)DayOf(entry.Key));
            return new
            {
                currentQuiz = Quiz(ask.player, star, Day, ask.language),
                unredeemedQuiz = open is { } day ? Quiz(ask.player, star, day, ask.language) : null,
            };
        });
        On("POST /fans/answerQuiz", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            var answer = ask.Int("answerID");
            if (answer < 1 || answer > QuestionOf(star, Day).answers.Count)
                throw new Refused("wrong_answer", "沒有這個答案。", "There is no such answer.");
            // A question opened before the city's midnight and answered after it carries
            // yesterday's id and is refused.
            if (ask.Text("quizID") != QuizId(star, Day)) throw new Refused("quiz_over", "這一題已經過去了。", "That question is over.");
            var quizzes = Club(ask.player, star.name).quizzes;
            if (!quizzes.TryAdd(ask.Text("quizID"), new() { given = answer }))
                throw new Refused("quiz_over", "今天已經答過了。", "You have answered today's question.");
            // On day 100 this drops day 69 and keeps day 70; a gift not fetched by then is gone.
            foreach (var old in quizzes.Keys.Where(id => DayOf(id) < Day - 30).ToList()) quizzes.Remove(old);
            return null;
        });
        On("POST /fans/redeemQuiz", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            if (Club(ask.player, star.name).quizzes.GetValueOrDefault(ask.Text("quizID")) is not { redeemed: false } answer)
                throw new Refused("no_such_quiz", "這份禮物已經領過了。", "You have had this gift.");
            if (DayOf(ask.Text("quizID")) >= Day) throw new Refused("quiz_open", "答案明天才公布。", "The answer comes tomorrow.");
            // Marked for a wrong answer too: that brings an empty list, and the quiz is no longer
            // offered as unredeemed.
            answer.redeemed = true;
            return new
            {
                rewards = answer.given == QuestionOf(star, DayOf(ask.Text("quizID"))).correct ? Give(ask.player, QuizRewards(star)) : [],
            };
        });
    }

    /// <summary>
    /// An id without a readable day counts as far in the future, so it is never taken for one that
    /// is over.
    /// </summary>
    static int DayOf(string quiz) => int.TryParse(quiz.Split('/')[^1], out var day) ? day : int.MaxValue;
    /// <summary>
    /// Goes round and round: with 7 questions, day 10 brings index 3 and day 14 index 0. Changing
    /// their number or order also changes the question of days already answered.
    /// </summary>
    static StarQuestion QuestionOf(Star star, int day) => star.quizzes.ElementAt(day % star.quizzes.Count);
    /// <summary>
    /// The key "fans" means fans of the star who asked: for a star named x it becomes "fans:x".
    /// </summary>
    Dictionary<string, int> QuizRewards(Star star)
        => world.Rules.quizReward.ToDictionary(entry => entry.Key == "fans" ? "fans:" + star.name : entry.Key, entry => entry.Value);

    object Quiz(Player player, Star star, int day, string language)
    {
        var question = QuestionOf(star, day);
        var answer = player.fans.GetValueOrDefault(star.name)?.quizzes.GetValueOrDefault(QuizId(star, day));
        var isOver = day < Day;
        var answers = question.answers.Select((text, i) => ($"{i + 1}", (object)text.In(language))).ToDictionary();
        // Added only once the day is over, so today's question does not carry its own solution.
        if (isOver) answers["correctID"] = question.correct;
        // The end is the midnight that closes the day, eight hours ahead of UTC; in UTC that is
        // 16:00 on the day itself.
        return new
        {
            _id = QuizId(star, day),
            valid = true,
            type = "quiz",
            fanID = "fan-" + star.name,
            question = question.question.In(language),
            choices = question.answers.Count,
            answers,
            status = 1,
            answered = answer is null ? 0 : 1,
            correct = isOver && answer?.given == question.correct ? 1 : 0,
            redeemed = answer?.redeemed ?? false,
            answerReady = isOver,
            processed = isOver,
            answerID = answer?.given ?? 0,
            endDate = DateTime.SpecifyKind(DateTime.UnixEpoch.AddDays(day + 1).AddHours(-8), DateTimeKind.Utc),
            rewards = QuizRewards(star).Select(entry => WorldData.Reward(entry.Key, entry.Value)),
        };
    }
}
