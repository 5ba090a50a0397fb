namespace Streetlore.Server;

// The mascot and the songs of the year.
partial class Calls
{
    static readonly string[] Contacts = ["email", "phone", "firstName", "lastName"];

    void Votes()
    {
        On("POST /merchants/voteVarlo", ask =>
        {
            var vote = world.Campaigns.songVote;
            var songs = ask.body.List("data").Select(entry => world.ItemById(entry.Text("itemID")) ?? "").ToList();
            if (songs.Count < vote.min || songs.Count > vote.max || songs.Exists(song => !vote.songs.Contains(song)))
                throw new Refused("no_vote", "選一至三首歌吧。", "Choose one to three songs.");
            Use(ask.player, "songVote", world.PerDay("songVote"), "今天投過票了，明天再來。", "You have voted today. Come back tomorrow.");
            foreach (var song in songs.CountBy(song => song))
            {
                Take(ask.player, song.Key, song.Value);
                Count(Everyone.counts, "vote:" + song.Key, song.Value);
            }
            foreach (var key in Contacts)
            {
                ask.player.notes.RemoveAll(note => note.partner == "songVote" && note.name == key);
                Note(ask.player, "songVote", key, ask.Text(key));
            }
            Note(ask.player, "songVote", "vote", string.Join(",", songs));
            return null;
        });
        On("GET /merchants/varloVote", ask => new
        {
            record = Contacts.ToDictionary(key => key, key => Notes(ask.player, "songVote", key).LastOrDefault()?.value ?? ""),
            votes = Notes(ask.player, "songVote", "vote").Select(note => new { _id = note.id, note.value, note.day }),
        });
    }

    /// <summary>Each vote for the mascot is thanked once.</summary>
    object ThankForVote(Player player)
    {
        var vote = world.Campaigns.vote;
        if (player.notes.FindLast(note => note.name == vote.name) is not { } last)
            throw new Refused("no_vote", "先投一票，再來領禮物。", "Vote first, then collect the gift.");
        if (last.thanked)
            throw new Refused("code_used", "今天的禮物你已經領了，明天再投一票吧。", "You have had the gift for this vote. Vote again tomorrow.");
        last.thanked = true;
        var rewards = new Dictionary<string, int>(vote.rewards);
        foreach (var (item, count) in vote.partnerRewards) Count(rewards, item, count);
        return new { type = "gift", rewards = Give(player, rewards) };
    }
}
