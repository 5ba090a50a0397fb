/*
 * Sends a player's neighbours on errands and rewards them when they return. Assigning checks the
 * errand and the team, takes the snacks and stores a journey in player.journeys; completing waits
 * for its end, removes it and draws an event for each member through Tell. A stored journey is
 * also what marks its neighbours as away, which IsAway reads for Traveller and Citizens. Errand
 * and CitizenRecord only build what the client is shown.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Neighbours who run errands, and come back with stories.
partial class Calls
{
    const int MostInTeam = 5, MostSnacks = 2;

    void Errands()
    {
        On("GET /citizens/tasks", ask => new { tasks = world.Tasks.tasks.Select(task => Errand(ask.player, task, ask.language)) });
        On("POST /citizens/assignTask", ask =>
        {
            var player = ask.player;
            var task = world.Tasks.tasks.Called(Named(ask.Text("citizenTaskID"), "task-")) ?? throw NoErrand;
            // One journey per errand at a time, which is why Errand can look up a journey by the
            // errand's name alone.
            if (player.journeys.Exists(journey => journey.task == task.name))
                throw new Refused("task_running", "已經有人去了。", "Somebody is on the way already.");
            // ToList runs Traveller for the whole team here, so a busy neighbour or a wrong snack
            // is refused before anything is counted or taken.
            var team = ask.body.List("team").Select(member => Traveller(player, member)).ToList();
            // IsAway knows just the journeys already stored, so the same neighbour named twice in
            // one request passes Traveller both times and has to be caught here.
            if (team.Count is 0 or > MostInTeam || team.DistinctBy(member => member.citizen).Count() < team.Count)
                throw new Refused("no_team", "派一至五位街坊去吧。", "Send one to five neighbours.");
            Use(player, "errand:" + task.name, world.PerDay("errand"), "這件差事今天跑夠了，明天再去。",
                "That has been done often enough today. Try again tomorrow.");
            // Traveller looks at the kind and number of snacks; whether the player holds them is
            // checked here, by Take.
            foreach (var member in team) Take(player, member.snacks);
            player.journeys.Add(new() { id = NewId(), task = task.name, end = Now.AddMinutes(task.minutes), team = team });
            return null;
        });
        On("POST /citizens/completeTask", ask =>
        {
            var journey = ask.player.journeys.Find(journey => journey.id == ask.Text("playerCitizenTaskID")) ?? throw NoErrand;
            // Looked up before EndOf is called, which relies on the errand being known.
            var events = (world.Tasks.tasks.Called(journey.task) ?? throw NoErrand).events.ToList();
            if (EndOf(journey) > Now) throw new Refused("task_running", "他們還沒回來。", "They are not back yet.");
            // Removed as it is paid out, so the same journey cannot be completed a second time and
            // its neighbours are free again.
            ask.player.journeys.Remove(journey);
            // Tell gives rewards as it runs, and Select is lazy. ToList makes that happen here and
            // just once, however often the answer is read.
            return new { events = journey.team.Select(member => Tell(ask.player, journey, member, events)).ToList() };
        });
    }

    /// <summary>
    /// The "!" needs a known errand: completeTask checks that first, and Errand passes a journey
    /// whose errand it was given.
    /// </summary>
    DateTime EndOf(Player.Journey journey)
        => EndOf(journey.end, TimeSpan.FromMinutes(world.Tasks.tasks.Called(journey.task)!.minutes));

    static Refused NoErrand => new("no_such_task", "沒有這件差事。", "There is no such errand.");

    /// <summary>An errand that nobody knows any more keeps nobody.</summary>
    bool IsAway(Player player, string citizen)
        => player.journeys.Exists(journey => world.Tasks.tasks.Called(journey.task) is not null
            && journey.team.Exists(member => member.citizen == citizen));

    Player.Traveller Traveller(Player player, JsonNode member)
    {
        var citizen = Named(member.Text("playerCitizenID"), "own-");
        // Neighbours are held as items, so owning one means having its name in player.items.
        if (world.Home.citizens.Called(citizen) is null || !player.items.ContainsKey(citizen) || IsAway(player, citizen))
            throw new Refused("citizen_busy", "這位街坊沒有空。", "This neighbour is busy.");
        var snacks = new Dictionary<string, int>();
        foreach (var item in member.List("items"))
        {
            var name = world.ItemById(item.Text("itemID"));
            if (name is null || !world.Tasks.itemTypes.Contains(world.Item(name).type))
                throw new Refused("no_snack", "這個不能當點心。", "That is no snack.");
            // A snack listed twice is added up under one name; without a count it is one.
            Count(snacks, name, item.Int("count", 1));
        }
        // Checking the sum alone would let 3 of one snack and -1 of another pass as 2. Summing as
        // long keeps huge counts from overflowing.
        if (snacks.Values.Any(count => count < 1) || snacks.Values.Sum(count => (long)count) > MostSnacks)
            throw new Refused("no_snack", "最多帶兩份點心。", "Two snacks at most.");
        return new() { citizen = citizen, snacks = snacks };
    }

    /// <summary>Something happens to everyone. Who had a good snack takes another look at what to bring.</summary>
    object Tell(Player player, Player.Journey journey, Player.Traveller member, List<ErrandEvent> events)
    {
        // Adds up the "citizen_task" attribute of the snacks, times their number; a snack without
        // it adds nothing.
        var energy = member.snacks.Sum(snack => world.Item(snack.Key).attributes.GetValueOrDefault("citizen_task") * snack.Value);
        // An errand needs at least one event, as one is always picked by position.
        var happened = events[_chance.Next(events.Count)];
        // Each point of energy adds ten percent to the chance of doubled rewards: 3 makes it 30 in
        // 100, 0 never doubles, and 10 or more always does.
        var rewards = Give(player, Times(happened.rewards, _chance.Next(100) < energy * 10 ? 2 : 1));
        return new
        {
            citizenID = member.citizen,
            rewards,
            branch = new
            {
                _id = $"{journey.task}-{events.IndexOf(happened)}",
                valid = true,
                nextDepth = 0,
                images = Array.Empty<string>(),
                rewards,
                name = happened.en,
                displayName = happened.Both(),
                text = happened.text.Both(),
                citizenTaskEventID = journey.task,
                imageAddress = "",
            },
        };
    }

    object Errand(Player player, Errand task, string language)
    {
        var journey = player.journeys.Find(journey => journey.task == task.name);
        return new
        {
            _id = "task-" + task.name,
            valid = true,
            images = new[] { WorldData.Picture(task.model) },
            instructions = task.how.Both(),
            name = task.name,
            displayName = task.Both(),
            durationMins = task.minutes,
            description = task.about.Both(),
            rewardHiglights = task.highlights.Select(item => new { itemID = WorldData.Id(item), itemName = item, count = 1 }),
            playerTask = journey is null ? null : new
            {
                _id = journey.id,
                player.playerID,
                citizenTaskID = "task-" + journey.task,
                endTime = EndOf(journey),
                completed = false,
                teams = journey.team.Select(member => new
                {
                    citizenID = member.citizen,
                    playerCitizenID = "own-" + member.citizen,
                    citizen = CitizenRecord(member.citizen, language),
                    items = member.snacks.Select(snack => new { itemID = WorldData.Id(snack.Key), count = snack.Value }),
                }),
            },
        };
    }

    /// <summary>
    /// Expects a known neighbour. Trait names and value names become keys in the player's language,
    /// so two that read alike in one language would make ToDictionary throw.
    /// </summary>
    object CitizenRecord(string name, string language)
    {
        var citizen = world.Home.citizens.Called(name)!;
        var family = world.Home.citizenFamily;
        return new
        {
            _id = name,
            valid = true,
            sold = true,
            withdrawn = false,
            locked = false,
            images = new[] { WorldData.Picture(citizen.model) },
            name,
            type = "citizen",
            collectionName = family.name,
            imageURL = WorldData.Picture(citizen.model),
            partData = citizen.traits.ToDictionary(trait => trait.name.In(language), trait => trait.value.In(language)),
            data = citizen.values
                .ToDictionary(value => world.Home.valueNames.Called(value.Key).In(language), value => value.Value),
            nftID = citizen.In(language),
            mintAddress = "",
            chainName = "",
            sequence = 0,
            reserved = false,
            description = citizen.about.Both(),
        };
    }

    /// <summary>
    /// Goes through the world's neighbours and keeps those the player holds, so the order is the
    /// world's and other items never show up.
    /// </summary>
    IEnumerable<object> Citizens(Player player, string language)
        => world.Home.citizens.Select(citizen => citizen.name).Where(player.items.ContainsKey).Select(name => new
    {
        _id = "own-" + name,
        status = IsAway(player, name) ? "task" : "",
        player.playerID,
        citizen = CitizenRecord(name, language),
    });
}
