using System.Text.Json.Serialization;

namespace Streetlore.Server;

// These classes are what lies on the disk. A class may get another name, for its own is in [Kept]. A field that gets another
// name keeps its old one in [JsonPropertyName], and one that gets another type needs a converter that reads the old one, too.

/// <summary>One who plays, with all that is theirs.</summary>
[Kept("Player")]
public sealed class Player
{
    public string id = "", playerID = "", displayID = "", name = "", gender = "male", picture = "";
    public string phone = "", hkid = "", email = "", google = "", apple = "";
    public bool verified, off;
    public int tutorialLevel;
    public Dictionary<string, int> tutorials = [];          // how far each screen has been explained

    public Dictionary<string, Holding> items = [];          // by name
    public Dictionary<string, int> everHeld = [];
    public Dictionary<string, string> hotbar = [];          // "row,column" to an item
    public Dictionary<string, Stat> stats = [];
    public List<Coupon> coupons = [];
    public List<Gift> gifts = [];
    public HashSet<string> partners = [];                   // memberships
    public List<Note> notes = [];                           // what partners remember
    public List<Wallet> wallets = [];

    public Dictionary<string, Issued> issued = [];          // adventures that were handed out and not yet reported, by key
    public Dictionary<string, StageMemory> stages = [];
    public Dictionary<string, DateTime> met = [];           // games of the street, by when they were last offered
    public Dictionary<string, List<string>> doors = [];     // houses in which they have found a stage, by its name; the newest comes last
    public Dictionary<string, Uses> uses = [];              // of limited actions, by name
    public HashSet<string> done = [];                       // whatever counts once: codes, news, likes
    public Dictionary<string, int> counts = [];             // whatever is counted: missions, purchases
    public Dictionary<string, FanClub> fans = [];
    public List<string> fanOrder = [];
    public Dictionary<string, Snap> snaps = [];             // photo missions
    public List<Room> rooms = [];
    public List<string> paid = [];                          // packs that still have to be handed over
    public List<Friend> friends = [];
    public List<Journey> journeys = [];
    public List<Treasure> treasures = [];
    public List<string> replies = [];                       // to their last calls, by the marks of those

    public sealed class Holding { public string entry = ""; public int count, away; public DateTime last; }
    public sealed class Stat { public int value, points; }
    public sealed class Coupon { public string id = "", name = ""; public int used; public DateTime since, until; }
    public sealed class Gift
    {
        public string id = "", name = "", zh = "", en = "";
        public Dictionary<string, int> rewards = [];
        public DateTime from, until;
    }
    public sealed class Note { public string id = "", partner = "", name = "", value = "", day = ""; public bool thanked; }
    public sealed class Wallet { public string id = "", address = ""; }
    public sealed class Issued { public string stage = "", kind = "", scene = ""; public DateTime at; }
    public sealed class StageMemory { public int best, wins, step; public string? record; public DateTime restsSince, restsUntil, won; }
    public sealed class Uses { public int total; public DateTime day; public HashSet<string> marks = []; }
    public sealed class FanClub
    {
        public int points, week, lastWeek, stage;
        public string avatar = "";
        public bool followed;
        public HashSet<string> settings = [], equipped = [];
        public DateTime since, changed, weekOf, lastWeekOf;     // weeks by their Mondays
        public Dictionary<string, Answer> quizzes = [];
    }
    public sealed class Answer { public int given; public bool redeemed; }
    public sealed class Snap { public string status = ""; public int count; public DateTime at; public List<string> pictures = []; }
    public sealed class Room { public string id = "", roomID = "", code = "", furniture = "[]", citizens = "[]"; public DateTime changed; }
    public sealed class Friend { public string id = "", player = "", room = ""; public DateTime since; }
    public sealed class Journey { public string id = "", task = ""; public DateTime end; public List<Traveller> team = []; }
    public sealed class Traveller { public string citizen = ""; public Dictionary<string, int> snacks = []; }
    public sealed class Treasure
    {
        public string id = "", item = "";
        public double lat, lng, angle;
        public DateTime until;
        public HashSet<string> finders = [];
    }

    [JsonIgnore] public bool isGuest => email == "" && google == "" && apple == "";
    /// <summary>What can be spent now.</summary>
    public int Has(string item) => items.TryGetValue(item, out var holding) ? holding.count - holding.away : 0;
}

/// <summary>A way to sign in: who it leads to, and a password as nobody can read it.</summary>
[Kept("Account")]
public sealed class Account { public string player = "", hash = ""; public int wrong; public DateTime wrongAt; }

/// <summary>A session, by the hash of its token.</summary>
[Kept("Session")]
public sealed class Session { public string player = ""; public DateTime last; }

/// <summary>A code that was sent, how often somebody has guessed, and which one of its day it is.</summary>
[Kept("Code")]
public sealed class Code { public string code = "", about = "", more = ""; public DateTime at; public int tries, number; }

/// <summary>What counts once: a press that brings somebody in, or the confirmation of a provider's page.</summary>
[Kept("Reply")]
public sealed class Once { public string player = ""; public DateTime at; }

/// <summary>What all players have done together.</summary>
[Kept("Everyone")]
public sealed class Everyone
{
    public int players;
    public Dictionary<string, int> counts = [];             // of items in the world, missions, limited goods
    public Dictionary<string, string> firsts = [];          // who held an item first
}

/// <summary>The chat room of a star.</summary>
[Kept("Chat")]
public sealed class Chat
{
    public List<Line> lines = [];
    public Dictionary<string, int> likes = [];              // of lines and posts
    public sealed class Line { public string id = "", player = "", text = ""; public DateTime at; }
}
