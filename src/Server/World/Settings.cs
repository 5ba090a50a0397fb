using System.Text.Json.Nodes;

namespace Streetlore.Server;

// What tunes the client from here.
partial class WorldData
{
    /// <summary>Lights the way to adventures in the street, when the free looks of a day are used up.</summary>
    public const string ExploreItem = "red_lantern";
    static readonly string[] PlayerNames = ["暖暖", "圓圓", "小小", "Sunny", "Merry", "Breezy"];

    public JsonArray AppConfigs()
    {
        var values = new Dictionary<string, string>
        {
            ["AppResolution"] = "1", ["APP_SOFT_VERSION_IOS"] = "0.0.0", ["APP_SOFT_VERSION_AOS"] = "0.0.0", ["HOT_BAR_COUNT"] = "2", ["DEFAULT_FPS"] = "60", ["GAME_DATA_VERSION"] = version,
            ["ADVENTURE_HERE_POINT_SETTING"] = """{"areaSize":60,"areaCount":3,"areaSpace":20,"zoneMinSize":9,"zoneMaxSize":16}""",
            ["ONBOARDING_SETTING"] = this["tips"].List("onboarding").Select(page => (JsonNode)new JsonObject
            {
                ["imageAddress"] = Wire.Both("model:" + page.Text("model"), "model:" + page.Text("model")), ["text"] = page.Both(), ["startButtonText"] = page["button"].Both(),
            }).ToArray().ToJsonString(Wire.Options),
            ["DATA_ENCRYPTION_KEY"] = Environment.GetEnvironmentVariable("STREETLORE_CODE_KEY") ?? "firefly-bay-codes",
            ["TNC_URL"] = "https://streetlore.example/terms", ["PRAVICY_URL"] = "https://streetlore.example/privacy",
            ["INVENTORY_ALL_CATEGORY_INCLUDE_TYPES"] = "Magic,Food,Material,Recipe,Token,Event,MapTreasure,Avatar", ["INVENTORY_IGNORE_CATEGORY_TYPES"] = "rhqej4201",
            ["ENABLE_LOCAL_NOTIFICATION_IOS"] = "1", ["ENABLE_LOCAL_NOTIFICATION_AOS"] = "1", ["METAMASK_ENABLED"] = "1", ["GET_TOUCH_POINTS"] = "0", ["DEV_PASSWORD"] = "",
        };
        return values.Select(entry => (JsonNode)new JsonObject { ["configName"] = entry.Key, ["config"] = entry.Value }).ToArray();
    }

    /// <summary>Where things that a lesson points at lie on the client's screens: the edge they hang on, their place and size.</summary>
    static readonly Dictionary<string, (string At, float X, float Y, float Width, float Height)> Sights = new()
    {
        ["explore"] = ("LowerCenter", 0, 78, 112, 118), ["home"] = ("LowerLeft", 12, 8, 117, 68), ["slot"] = ("LowerCenter", 0, 10, 360, 88), ["draw"] = ("UpperLeft", 14, -206, 230, 384),
    };

    /// <summary>Somebody talks, and perhaps points at something.</summary>
    static JsonObject Lesson(JsonNode lesson)
    {
        static JsonObject Point(float x, float y) => new() { ["x"] = x, ["y"] = y };
        return new()
        {
            ["toLevel"] = lesson.Int("level") + 1, ["toTutorialData"] = new JsonObject { [lesson.Text("screen")] = lesson.Int("level") + 1 }, ["updateTutorialDataAtBegin"] = false,
            ["steps"] = lesson.List("steps").Select(step =>
            {
                var isHigh = Sights.TryGetValue(step.Text("points"), out var sight) && sight.At.StartsWith("Upper");
                var made = new JsonObject { ["dialog"] = new JsonObject { ["npcName"] = step.Text("who"), ["text"] = step.Both(), ["alignment"] = isHigh ? "LowerCenter" : "MiddleCenter", ["position"] = Point(0, isHigh ? 12 : 40) } };
                if (sight.At is null) return (JsonNode)made;
                made["focusArea"] = new JsonObject { ["alignment"] = sight.At, ["position"] = Point(sight.X, sight.Y), ["size"] = Point(sight.Width, sight.Height), ["pressToContinue"] = false };
                if (!isHigh) made["cursor"] = new JsonObject { ["type"] = "arrow", ["alignment"] = sight.At, ["position"] = Point(sight.At == "LowerLeft" ? sight.X + sight.Width / 2 - 28 : sight.X, sight.Y + sight.Height + 6), ["rotation"] = 0 };
                return made;
            }).ToArray(),
        };
    }

    /// <summary>The rarer the prize, the brighter the capsule.</summary>
    static JsonObject Presentations() => new((((string, string[])[])[("Plain", ["F", "E", "D"]), ("Silver", ["C", "B", "A"]), ("Gold", ["S", "SS"]), ("Rainbow", ["SSS"])])
        .SelectMany(entry => entry.Item2.Select(rarity => KeyValuePair.Create(rarity, (JsonNode?)("gacha/" + entry.Item1 + "Capsule")))));

    public JsonObject GameConfigs(string address)
    {
        static JsonObject Platforms(string value) => new() { ["ios"] = value, ["android"] = value };
        static JsonObject For(string env) => new() { ["env"] = env, ["catalog"] = "catalog.json" };
        var campaigns = this["campaigns"];
        var configs = new Dictionary<string, JsonObject>
        {
            ["GAME_SETTING"] = new()
            {
                ["buildingOutlooks"] = new JsonObject(), ["defaultLanguage"] = "zh", ["newSuperFansBrowseUIShowIconCount"] = 6, ["newsBannerCount"] = 4,
                ["supportLanguages"] = new JsonArray(new JsonObject { ["key"] = "zh", ["name"] = "中文" }, new JsonObject { ["key"] = "en", ["name"] = "English" }),
                ["linkMerchantButtons"] = this["coupons"].List("clubs").Select(club => (JsonNode)new JsonObject
                {
                    ["merchantName"] = club.Text("partner"), ["active"] = true, ["popupTitle"] = club["form"].Both(), ["buttonText"] = club.Both(), ["linkSuccessfulText"] = club["thanks"].Both(), ["color"] = "FFFFFF", ["textColor"] = "267DA1",
                }).ToArray(),
                ["referralButtons"] = this["coupons"].List("referrals").Select(referral => (JsonNode)new JsonObject
                {
                    ["merchantName"] = referral.Text("partner"), ["valueFieldName"] = "referralCode", ["textFieldValueLenght"] = 8, ["buttonColor"] = "FFFFFF", ["textColor"] = "267DA1",
                    ["buttonText"] = referral.Both(), ["buttonText2"] = referral["open"].Both(), ["buttonReferredText"] = referral["done"].Both(), ["popupTitle"] = referral["form"].Both(), ["popupDescription"] = referral["about"].Both(),
                    ["popupTextFieldHintText1"] = referral["first"].Both(), ["popupTextFieldHintText2"] = referral["again"].Both(), ["popupTextFieldLengthError"] = referral["length"].Both(),
                    ["popupTextFieldsValueDifferentError"] = referral["differ"].Both(), ["successfulText"] = referral["thanks"].Both(),
                }).ToArray(),
                ["citizenDescriptions"] = new JsonArray(new JsonObject { ["name"] = this["home"]["citizenFamily"].Text("name"), ["description"] = this["home"]["citizenFamily"]!["about"].Both() }),
            },
            ["appVersionData"] = new()
            {
                [appVersion] = new JsonObject { ["ios"] = For("dev"), ["android"] = For("dev") },
                ["globle"] = new JsonObject
                {
                    ["apiUrls"] = new JsonObject { ["dev"] = address, ["uat"] = address, ["preProd"] = address, ["prod"] = address }, ["catalogUrls"] = Platforms(address + "/catalog/"),
                },
            },
            ["tutorials"] = new(this["tips"].List("lessons").Select(lesson => KeyValuePair.Create($"{lesson.Text("screen")}_{lesson.Int("level")}", (JsonNode?)Lesson(lesson)))),
            ["newTutorials"] = new(this["tips"].List("pages").Select(card => KeyValuePair.Create(card.Text("name"), (JsonNode?)new JsonObject
            {
                ["v"] = card.Int("version"), ["name"] = card.Text("name"), ["title"] = card.Both(), ["image"] = Wire.Both(Picture(card), Picture(card)), ["description"] = card["about"].Both(), ["buttonText"] = card["button"].Both(),
            }))),
            ["GachaAnimations"] = new() { ["drawOnce"] = Presentations(), ["drawTen"] = Presentations() },
            ["IconTypeData"] = new()
            {
                ["data"] = this["fans"].List("types").Select(type => (JsonNode)new JsonObject { ["name"] = type.Text("name"), ["displayName"] = type.Both(), ["buttonImageUrl"] = Picture(type) }).ToArray(),
            },
            ["FANS_CONTENTS"] = Amounts(this["fans"]["chatCost"]).Select(cost => new JsonObject { ["reqItemID"] = Id(cost.Key), ["reqCount"] = cost.Value }).First(),
            ["BannerData"] = new()
            {
                ["data"] = campaigns.List("banners").Select(banner => (JsonNode)new JsonObject
                {
                    ["name"] = banner.Text("name"), ["image"] = new JsonObject { ["url"] = Wire.Both(Picture(banner), Picture(banner)), ["closeAfterPress"] = false },
                    ["button"] = new JsonObject
                    {
                        ["text"] = banner["button"].Both(), ["closeAfterPress"] = true, ["action"] = banner["open"] is null ? null : new JsonObject { ["type"] = banner.Text("open"), ["data"] = banner.Text("data") },
                    },
                }).ToArray(),
            },
            ["InfoData"] = new()
            {
                ["data"] = campaigns.List("infos").Select(info => (JsonNode)new JsonObject { ["key"] = info.Text("name"), ["autoPop"] = false, ["autoPopOnce"] = false, ["title"] = info.Both(), ["content"] = new JsonArray(new JsonObject { ["type"] = "text", ["text"] = info["about"].Both() }) }).ToArray(),
            },
            ["ImagesUIData"] = new() { ["data"] = new JsonArray() },
            ["map_action_limits"] = new() { ["limits"] = new JsonArray("explore") },
            ["ADVENTURE_QUOTA"] = new() { ["itemID"] = Id(ExploreItem) },
            ["ACTION_LIMIT"] = new() { ["adventureHere"] = new JsonObject { ["disappearTime"] = 600, ["buttonCdTime"] = 20 } },
            ["map_treasures"] = new() { ["maxPerPlayer"] = 3 },
            ["HOME_TYPES"] = new() { ["types"] = this["home"].Texts("kinds").ToArray() },
            ["citizenTaskItemTypes"] = new() { ["type"] = this["tasks"].Texts("itemTypes").ToArray() },
            ["defaultPlayerNames"] = new() { ["zh"] = new JsonArray(PlayerNames[..3].ToArray(), new JsonArray("拾話人", "街坊", "燈籠")), ["en"] = new JsonArray(PlayerNames[3..].ToArray(), new JsonArray("Keeper", "Neighbour", "Lantern")) },
            ["adventureHereSettings"] = new() { ["autoScan"] = false },
            ["BUILDINGS_OUTLOOK"] = new() { ["general"] = new JsonObject { ["roof"] = new JsonObject(), ["side"] = new JsonObject(), ["material"] = new JsonObject() }, ["specify"] = new JsonObject() },
        };
        return new() { ["gameConfigs"] = configs.Select(entry => (JsonNode)new JsonObject { ["configName"] = entry.Key, ["data"] = entry.Value }).ToArray() };
    }
}
