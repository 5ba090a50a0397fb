using System.Text.Json.Serialization;

namespace Streetlore.Server;

/// <summary>One who plays, with all that is theirs.</summary>
public sealed class Player
{
    public string id = "", playerID = "", displayID = "", name = "", gender = "male", picture = "", phone = "", email = "", google = "";
    public bool guest, verified, off;
    public int tutorialLevel;
    public Dictionary<string, int> tutorials = [];

    /// <summary>Items by name.</summary>
    public Dictionary<string, Holding> items = [];
    public Dictionary<string, int> everHeld = [];
    public Dictionary<string, string> hotbar = [];          // "row,column" to an item
    public Dictionary<string, Stat> stats = [];
    public List<Coupon> coupons = [];
    public List<Gift> gifts = [];
    public List<string> partners = [];                      // memberships
    public Dictionary<string, string> records = [];
    public List<Wallet> wallets = [];

    /// <summary>Keys of adventures that were handed out and not yet reported.</summary>
    public Dictionary<string, Issued> issued = [];
    public Dictionary<string, StageMemory> stages = [];
    public Dictionary<string, Uses> uses = [];              // of limited actions, by name
    public HashSet<string> done = [];                       // whatever counts once: codes, news, missions of a kind
    public Dictionary<string, int> counts = [];             // whatever is counted: missions, purchases, votes
    public Dictionary<string, FanClub> fans = [];
    public List<string> followed = [], fanOrder = [];
    public HashSet<string> avatars = [];
    public Dictionary<string, string> snaps = [];           // photo missions and what became of them
    public List<Room> rooms = [];
    public List<string> paid = [];                          // packs that still have to be handed over
    public List<Friend> friends = [];
    public List<Journey> journeys = [];
    public List<Treasure> treasures = [];

    public sealed class Holding { public string entry = ""; public int count, away; public DateTime last; }
    public sealed class Stat { public int value, points; }
    public sealed class Coupon { public string id = "", name = "", code = ""; public int used; public DateTime? until; }
    public sealed class Gift { public string id = "", name = ""; public Dictionary<string, int> rewards = []; public DateTime until; public string zh = "", en = ""; }
    public sealed class Wallet { public string id = "", address = ""; }
    public sealed class Issued { public string stage = "", kind = "", scene = ""; public DateTime at; }
    public sealed class StageMemory { public int best, wins, step; public string? cookies; }
    public sealed class Uses { public int total; public DateTime day; public List<DateTime> dates = []; }
    public sealed class FanClub { public int points, stage; public string avatar = ""; public HashSet<string> settings = [], equipped = []; public DateTime since, changed; public Dictionary<string, string> quizzes = []; }
    public sealed class Room { public string id = "", roomID = "", code = "", furniture = "[]", citizens = "[]"; }
    public sealed class Friend { public string id = "", player = "", code = ""; public DateTime since; }
    public sealed class Journey { public string id = "", task = ""; public DateTime end; public List<string> citizens = []; public Dictionary<string, List<string>> snacks = []; public bool completed; }
    public sealed class Treasure { public string id = "", item = ""; public double lat, lng, angle; public DateTime until; public List<string> claimedBy = []; public bool settled; }

    [JsonIgnore] public bool isNamed => name != "";
    public int Has(string item) => items.TryGetValue(item, out var holding) ? holding.count - holding.away : 0;
}

/// <summary>A way to sign in: who it leads to, and a password as nobody can read it.</summary>
public sealed class Account { public string player = "", hash = ""; }

/// <summary>A session, by the hash of its token.</summary>
public sealed class Session { public string player = ""; public DateTime since; }

/// <summary>A code that was sent, and how often somebody has guessed.</summary>
public sealed class Code { public string code = ""; public DateTime at; public int tries; public string about = ""; }

/// <summary>What all players have done together.</summary>
public sealed class Everyone
{
    public Dictionary<string, int> counts = [];
    public Dictionary<string, string> firsts = [];
    public Dictionary<string, List<ChatLine>> chats = [];
    public int players;
    public sealed class ChatLine { public string id = "", player = "", name = "", text = ""; public DateTime at; public HashSet<string> likes = []; }
}
