/*
 * Takes the yearly song vote and hands out the gifts for mascot votes. Both rest on the player's
 * notes: a song vote is written as notes of the partner "songVote", and ThankForVote looks for
 * notes that bear the mascot vote's name. Song totals are kept in Everyone.counts under "vote:".
 */
namespace Streetlore.Server;

// The mascot and the songs of the year.
partial class Calls
{
    /// <summary>
    /// These are both the fields read from the request and the names of the notes, so saving and
    /// reading back stay in step.
    /// </summary>
    static readonly string[] Contacts = ["email", "phone", "firstName", "lastName"];

    void Votes()
    {
        On("POST /merchants/voteVarlo", ask =>
        {
            var vote = world.Campaigns.songVote;
            var songs = ask.body.List("data").Select(entry => world.ItemById(entry.Text("itemID")) ?? "").ToList();
            // The same song may be chosen more than once. This check precedes Use, so a wrong
            // choice does not cost the day's vote.
            if (songs.Count < vote.min || songs.Count > vote.max || songs.Exists(song => !vote.songs.Contains(song)))
                throw new Refused("no_vote", "選一至三首歌吧。", "Choose one to three songs.");
            Use(ask.player, "songVote", world.PerDay("songVote"), "今天投過票了，明天再來。", "You have voted today. Come back tomorrow.");
            // Equal songs are taken together: A, A, B takes two of A and one of B, and adds the
            // same to their totals.
            foreach (var song in songs.CountBy(song => song))
            {
                Take(ask.player, song.Key, song.Value);
                Count(Everyone.counts, "vote:" + song.Key, song.Value);
            }
            foreach (var key in Contacts)
            {
                // The old note goes first, so one is left for each contact field, while the votes
                // below pile up.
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

    /// <summary>Each vote for the mascot is thanked once. Whoever has left without their gifts finds them beside the next ones.</summary>
    object ThankForVote(Player player)
    {
        var vote = world.Campaigns.vote;
        // FindAll makes a new list, so dropping the thanked ones below leaves the player's notes
        // whole. Looking twice tells someone who never voted from someone already thanked.
        var votes = player.notes.FindAll(note => note.name == vote.name);
        if (votes.Count == 0) throw new Refused("no_vote", "先投一票，再來領禮物。", "Vote first, then collect the gift.");
        votes.RemoveAll(note => note.thanked);
        if (votes.Count == 0)
            throw new Refused("code_used", "今天的禮物你已經領了，明天再投一票吧。", "You have had the gift for this vote. Vote again tomorrow.");
        var rewards = new Dictionary<string, int>();
        // Multiplied by the votes still unthanked: three votes at 2 of an item give 6.
        foreach (var (item, count) in vote.rewards.Concat(vote.partnerRewards)) Count(rewards, item, count * votes.Count);
        // The list holds the player's own notes, so the marks stay with the player.
        foreach (var thanked in votes) thanked.thanked = true;
        return new { type = "gift", rewards = Give(player, rewards) };
    }
}
