/*
 * Shapes stars, their figures and their settings into anonymous objects whose property names are
 * the layout of the records. The records refer to each other by prefixed names: figures and
 * settings carry a fanID of "fan-" plus the star's name, which has to stay equal to the _id that
 * the star's own record gets. The record builders are static and work from their arguments alone,
 * so they can be called in any order.
 */
namespace Streetlore.Server;

// The stars, their figures and what their fans may wear.
partial class WorldData
{
    public List<Star> Stars => Fans.fans;
    /// <summary>
    /// Takes the first star in list order that owns the setting, and gives the bare name without
    /// "fan-". A setting that no star owns makes First throw.
    /// </summary>
    public string FanOfSetting(string setting) => Stars.First(star => star.settings.Any(own => own.name == setting)).name;

    /// <summary>
    /// Road map levels are numbered by their position in pointsRewards, which is not sorted here:
    /// rewards at 50 and 120 points become level "1" ending at 50 and level "2" ending at 120.
    /// </summary>
    static object StarRecord(Star star) => new
    {
        _id = "fan-" + star.name,
        valid = true,
        featured = true,
        name = star.name,
        type = star.type,
        category = star.category,
        categories = new[] { star.category },
        images = new[] { $"scene:faces/{star.name}_face" },
        descriptionContentName = "fan_about_" + star.name,
        links = star.links.Select(link => new
        {
            name = link.open,
            buttonImage = new Both("icons/" + link.icon, "icons/" + link.icon),
            actionData = new { type = link.open, data = link.data },
        }),
        data = new
        {
            roadmap = new
            {
                roadmapID = "roadmap-" + star.name,
                roadmapLevels = star.pointsRewards.Select((reward, i) => new { endVal = reward.points, levelName = $"{i + 1}" }),
            },
        },
    };

    /// <summary>Who stands on the stage, and from where one looks: behind the page, above the wardrobe, and at all of it.</summary>
    static object AvatarRecord(Star star, Figure avatar)
    {
        // A default figure is its own shadow; any other needs a second model under the same name
        // with "_shadow" added.
        string own = "models/figures/" + avatar.name, shadow = avatar.@default ? own : own + "_shadow";
        return new
        {
            _id = "avatar-" + avatar.name,
            name = avatar.name,
            fanID = "fan-" + star.name,
            category = star.category,
            isDefault = avatar.@default,
            media = new[] { "sound:" + star.voice },
            data = new
            {
                notForSale = false,
                hide = false,
                ownedImage = own,
                notOwnedImage = shadow,
                getAvatarAnimationAddress = "gacha/FigureBox",
                noFigureButtonAction = new { type = "drawShop", data = "" },
                figureData = new
                {
                    figureAddress = own,
                    shadowAddress = shadow,
                    homeCameraData = From(1.15, 6.8, 7),
                    detailCameraData = From(1.85, 8.4, 17),
                    fullFigureCameraData = From(1.3, 4.7, 3),
                },
            },
        };
        // Distance is given as a positive number and negated here: From(1.15, 6.8, 7) puts the
        // camera at (0, 1.15, -6.8), turned 7 about x.
        static object From(double height, double distance, double down) => new
        {
            camPos = new { x = 0, y = height, z = -distance },
            camRot = new { x = down, y = 0, z = 0 },
        };
    }

    /// <summary>
    /// The setting's name is also its picture's name, and only the kind decides the folder: profile
    /// goes to faces, all else to wallpapers.
    /// </summary>
    static object SettingRecord(Star star, StarSetting setting) => new
    {
        _id = "setting-" + setting.name,
        valid = true,
        name = setting.name,
        fanID = "fan-" + star.name,
        type = setting.type,
        asset = "",
        image = (setting.type == SettingKind.profile ? "scene:faces/" : "wallpapers/") + setting.name,
    };

    /// <summary>What one likes to know of a star.</summary>
    static Both Portrait(Star star) => new(
        $"{star.about?.zh}\n\n「{star.catchphrase?.zh}」\n\n拿手：{star.field?.zh}\n喜歡：{star.likes?.zh}\n生日：{star.birthday}",
        $"{star.about?.en}\n\n\"{star.catchphrase?.en}\"\n\nDoes best: {star.field?.en}\nLikes: {star.likes?.en}\nBirthday: {star.birthday}");
}
