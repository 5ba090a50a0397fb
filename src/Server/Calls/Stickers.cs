/*
 * Turns a typed or scanned code into what it stands for. Redeem tries the door code first, then
 * the vote code, then the list in the world data; codes that merely lead somewhere answer at once,
 * while gifts and capsule twists are marked in the player's done set and work once for each
 * player.
 */
namespace Streetlore.Server;

// Codes from stickers, posters and doors.
partial class Calls
{
    void Stickers() => On("POST /qimapi/redeem", Redeem);

    /// <summary>One a morning, round and round.</summary>
    internal StickerCode StickerOfToday => world.Coupons.codes[Morning(Now) % world.Coupons.codes.Count];
    internal bool IsSticker(string file) => world.Coupons.codes.Exists(known => known.code + ".png" == file);

    /// <summary>The first half of the code on a building with a stage; the other half names the stage.</summary>
    internal const string Door = "DOOR";

    object Redeem(Ask ask)
    {
        var code = ask.Text("code").Trim();
        var player = ask.player;
        // Shows the stage with a new session id and gives no rewards.
        object Lead(string stage) => new
        {
            type = "stage",
            stage = new { stage = Menu(player, world.Stage(stage), ask.language), sessionID = NewId() },
            rewards = Array.Empty<object>(),
        };
        // The door code must match in case, unlike the listed codes below.
        if (code == Door) return Lead(ask.Text("codeSecond"));
        if (code == WorldData.VoteCode) return ThankForVote(player);
        var known = world.Coupons.codes.FirstOrDefault(entry => string.Equals(entry.code, code, StringComparison.OrdinalIgnoreCase))
            ?? throw new Refused("wrong_code", "沒有這個代碼。", "There is no such code.");
        var data = known.data;
        // These kinds return before the code is marked as used, so they can be redeemed again and
        // again.
        switch (known.gives)
        {
            case CodeGift.stage: return Lead(data);
            case CodeGift.shop: return new { type = "shop", shopID = "shop-" + data, rewards = Array.Empty<object>() };
            case CodeGift.redirect: return new { type = "redirect," + data, rewards = Array.Empty<object>() };
            case CodeGift.snapCheckin:
                var place = world.Campaigns.checkIns.Called(data)!;
                // The check-in is only described here, with its first reward; nothing is given
                // yet.
                return new
                {
                    type = "snapCheckin",
                    rewards = Array.Empty<object>(),
                    snapCheckin = new
                    {
                        _id = "checkin-" + data,
                        name = data,
                        campaign = "",
                        rewards = WorldData.Rewards(place.rewards).First(),
                        data = new { name = data, sticker = place.sticker },
                    },
                };
        }
        // Add is false when the mark is already there. The mark uses the listed spelling, so
        // typing the code in other capitals does not make it new.
        if (!player.done.Add("code:" + known.code)) throw new Refused("code_used", "這個代碼你已經用過了。", "You have used this code already.");
        // For kinds other than a gift, data names the machine and times says how many twists are
        // free.
        return new
        {
            type = known.gives,
            rewards = known.gives == CodeGift.gift ? Give(player, known.rewards) : Twist(player, DrawNamed(data), known.times),
        };
    }
}
