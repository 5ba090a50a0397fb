using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The stars, their figures and what their fans may wear.
partial class WorldData
{
    public IEnumerable<JsonNode> Stars => this["fans"].List("fans");
    public string FanOfSetting(string setting) => Stars.First(star => star.List("settings").Any(own => own.Text("name") == setting)).Text("name");

    static object StarRecord(JsonNode star) => new
    {
        _id = "fan-" + star.Text("name"), valid = true, featured = true, name = star.Text("name"), type = star.Text("type"), category = star.Text("category"), categories = new[] { star.Text("category") },
        images = new[] { $"scene:faces/{star.Text("name")}_face" }, descriptionContentName = "fan_about_" + star.Text("name"),
        links = star.List("links").Select(link => new
        {
            name = link.Text("open"), buttonImage = new Both("icons/" + link.Text("icon"), "icons/" + link.Text("icon")), actionData = new { type = link.Text("open"), data = link.Text("data") },
        }),
        data = new
        {
            roadmap = new { roadmapID = "roadmap-" + star.Text("name"), roadmapLevels = star.List("pointsRewards").Select((reward, i) => new { endVal = reward.Int("points"), levelName = $"{i + 1}" }) },
        },
    };

    /// <summary>Who stands on the stage, and from where one looks: behind the page, above the wardrobe, and at all of it.</summary>
    static object AvatarRecord(JsonNode star, JsonNode avatar)
    {
        string own = "models/figures/" + avatar.Text("name"), shadow = $"models/figures/{star.Text("name")}_shadow";
        return new
        {
            _id = "avatar-" + avatar.Text("name"), name = avatar.Text("name"), fanID = "fan-" + star.Text("name"), category = star.Text("category"), isDefault = avatar.Flag("default"), media = new[] { "sound:" + star.Text("voice") },
            data = new
            {
                notForSale = false, hide = false, ownedImage = own, notOwnedImage = shadow, getAvatarAnimationAddress = "gacha/FigureBox", noFigureButtonAction = new { type = "drawShop", data = "" },
                figureData = new { figureAddress = own, shadowAddress = shadow, homeCameraData = From(1.05, 6.8, 7), detailCameraData = From(1.6, 7.2, 17), fullFigureCameraData = From(1.3, 4.7, 3) },
            },
        };
        static object From(double height, double distance, double down) => new { camPos = new { x = 0, y = height, z = -distance }, camRot = new { x = down, y = 0, z = 0 } };
    }

    static object SettingRecord(JsonNode star, JsonNode setting) => new
    {
        _id = "setting-" + setting.Text("name"), valid = true, name = setting.Text("name"), fanID = "fan-" + star.Text("name"), type = setting.Text("type"), asset = "",
        image = (setting.Text("type") == "profile" ? "scene:faces/" : "wallpapers/") + setting.Text("name"),
    };

    /// <summary>What one likes to know of a star.</summary>
    static Both Portrait(JsonNode star) => new(
        $"{star["about"].Text("zh")}\n\n「{star["catchphrase"].Text("zh")}」\n\n拿手：{star["field"].Text("zh")}\n喜歡：{star["likes"].Text("zh")}\n生日：{star.Text("birthday")}",
        $"{star["about"].Text("en")}\n\n\"{star["catchphrase"].Text("en")}\"\n\nDoes best: {star["field"].Text("en")}\nLikes: {star["likes"].Text("en")}\nBirthday: {star.Text("birthday")}");
}
