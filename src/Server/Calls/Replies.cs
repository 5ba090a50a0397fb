namespace Streetlore.Server;

// A reply may get lost after the work was done. Who sends the call again with the same mark hears the first reply once more,
// and the books stay as they are.
partial class Calls
{
    /// <summary>
    /// Of each player: one who waits for a reply does little else. And a day: the question to try again may stand overnight.
    /// </summary>
    const int MostReplies = 10, ReplyDays = 1;

    static string ReplyId(Ask ask) => $"{ask.player.id}/{ask.mark}";

    byte[]? FirstReply(Ask ask)
        => ask.player.replies.Contains(ask.mark) ? _store.Reply(ReplyId(ask)) : null;

    /// <summary>Only what has changed the books: anything else may as well be asked anew.</summary>
    void Remember(Ask ask, byte[] reply)
    {
        if (ask.mark == "") return;
        var player = _store.Find<Player>(ask.player.id)!;
        _store.KeepReply(ReplyId(ask), Morning(Now), reply);
        player.replies.Add(ask.mark);
        if (player.replies.Count <= MostReplies) return;
        _store.DropReply($"{player.id}/{player.replies[0]}");
        player.replies.RemoveAt(0);
    }

    // ---- who has just arrived: their session is kept nowhere in clear, so they get another one

    static string ArrivalId(Ask ask) => "arrival/" + ask.mark;

    Player? FirstArrival(Ask ask)
        => ask.mark != "" && _store.Find<Once>(ArrivalId(ask)) is { } arrival ? _store.Find<Player>(arrival.player) : null;

    void RememberArrival(Ask ask, Player player)
    {
        if (ask.mark != "") _store.Add(ArrivalId(ask), new Once { player = player.id, at = Now });
    }
}
