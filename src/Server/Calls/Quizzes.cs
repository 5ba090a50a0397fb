using System.Text.Json.Nodes;

namespace Streetlore.Server;

// A question a day from each star. The answer comes the day after, and with it the gift.
partial class Calls
{
    int Day => (int)(CityTime.Date - DateTime.UnixEpoch).TotalDays;
    static string QuizId(JsonNode star, int day) => $"{star.Text("name")}/{day}";

    void Quizzes()
    {
        On("GET /fans/playerQuizzes", ask =>
        {
            var star = StarById(ask.Query("fanID"));
            var open = ask.player.fans.GetValueOrDefault(star.Text("name"))?.quizzes.Where(entry => !entry.Value.redeemed && DayOf(entry.Key) < Day).Select(entry => (int?)DayOf(entry.Key)).Max();
            return new { currentQuiz = Quiz(ask.player, star, Day, ask.language), unredeemedQuiz = open is { } day ? Quiz(ask.player, star, day, ask.language) : null };
        });
        On("POST /fans/answerQuiz", ask =>
        {
            var (star, answer) = (StarById(ask.Text("fanID")), ask.Int("answerID"));
            if (answer < 1 || answer > QuestionOf(star, Day).List("answers").Count()) throw new Refused("wrong_answer", "沒有這個答案。", "There is no such answer.");
            if (ask.Text("quizID") != QuizId(star, Day)) throw new Refused("quiz_over", "這一題已經過去了。", "That question is over.");
            var quizzes = Club(ask.player, star.Text("name")).quizzes;
            if (!quizzes.TryAdd(ask.Text("quizID"), new() { given = answer })) throw new Refused("quiz_over", "今天已經答過了。", "You have answered today's question.");
            foreach (var old in quizzes.Keys.Where(id => DayOf(id) < Day - 30).ToList()) quizzes.Remove(old);
            return null;
        });
        On("POST /fans/redeemQuiz", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            if (Club(ask.player, star.Text("name")).quizzes.GetValueOrDefault(ask.Text("quizID")) is not { redeemed: false } answer) throw new Refused("no_such_quiz", "這份禮物已經領過了。", "You have had this gift.");
            if (DayOf(ask.Text("quizID")) >= Day) throw new Refused("quiz_open", "答案明天才公布。", "The answer comes tomorrow.");
            answer.redeemed = true;
            return new { rewards = answer.given == QuestionOf(star, DayOf(ask.Text("quizID"))).Int("correct") ? Give(ask.player, QuizRewards(star)) : [] };
        });
    }

    static int DayOf(string quiz) => int.TryParse(quiz.Split('/')[^1], out var day) ? day : int.MaxValue;
    static JsonNode QuestionOf(JsonNode star, int day) => star.List("quizzes").ElementAt(day % star.List("quizzes").Count());
    Dictionary<string, int> QuizRewards(JsonNode star) => WorldData.Amounts(world.Rules["quizReward"]).ToDictionary(entry => entry.Key == "fans" ? "fans:" + star.Text("name") : entry.Key, entry => entry.Value);

    object Quiz(Player player, JsonNode star, int day, string language)
    {
        var (question, answer, isOver) = (QuestionOf(star, day), player.fans.GetValueOrDefault(star.Text("name"))?.quizzes.GetValueOrDefault(QuizId(star, day)), day < Day);
        var answers = question.List("answers").Select((text, i) => ($"{i + 1}", (object)text.Text(language))).ToDictionary();
        if (isOver) answers["correctID"] = question.Int("correct");
        return new
        {
            _id = QuizId(star, day), valid = true, type = "quiz", fanID = "fan-" + star.Text("name"), question = question["question"].Text(language), choices = question.List("answers").Count(), answers, status = 1,
            answered = answer is null ? 0 : 1, correct = isOver && answer?.given == question.Int("correct") ? 1 : 0, redeemed = answer?.redeemed ?? false, answerReady = isOver, processed = isOver, answerID = answer?.given ?? 0,
            endDate = DateTime.SpecifyKind(DateTime.UnixEpoch.AddDays(day + 1).AddHours(-8), DateTimeKind.Utc), rewards = QuizRewards(star).Select(entry => WorldData.Reward(entry.Key, entry.Value)),
        };
    }
}
