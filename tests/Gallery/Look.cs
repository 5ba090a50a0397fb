/*
 * Saves a numbered set of screenshots in Chinese and in English, and one of the components. Draw
 * sets the language and hands Save a scene and an action that opens a screen; Save takes the
 * picture and clears both away. The battle and the shop are filled with fixed sample values.
 */
using Streetlore;

namespace Streetlore.Gallery;

/// <summary>Draws the screens as players see them, with the world behind, in a folder for each language.</summary>
sealed class Look(Window window, Canvas canvas, Content content, string folder)
{
    static string Text(string key) => key.Tr();

    public void Draw()
    {
        // Creating a language's folder also creates the one above it, which components.png needs;
        // that picture is taken last, with English still set.
        foreach (var language in new[] { "zh", "en" }) Draw(language);
        Save($"{folder}/components.png", null, () => content["Components"].Make(canvas.owner));
    }

    void Draw(string language)
    {
        // Set before any screen opens, because Text translates at the moment it is called.
        LocalizationService.SetLanguage(language.ToEnum<LocalizationService.LanguageType>());
        var to = Path.Combine(folder, language);
        Directory.CreateDirectory(to);
        Save($"{to}/1-sign-in.png", "Street", () => content["LoginUI"].Make(canvas.owner));
        Save($"{to}/2-map-home.png", "Town", () => content["HomeUI"].Make(canvas.owner));
        Save($"{to}/3-battle.png", "LanternAlley", () => OpenBattle(canvas));
        Save($"{to}/4-popup.png", "LanternAlley", () => { OpenBattle(canvas); AskToLeave(); });
        Save($"{to}/5-shop.png", "Stall", OpenShop);
        Save($"{to}/6-inventory.png", "Town", () => content["InventoryUI"].Make(canvas.owner));
        Save($"{to}/7-fan-home.png", "FanStage", () => content["NewSuperFansHomeUI"].Make(canvas.owner));
        Save($"{to}/8-result.png", null, () => content["NewBattleResultUI"].Make(canvas.owner));
    }

    void Save(string file, string? scene, Action open)
    {
        var world = scene is null ? null : content[$"scenes/{scene}"].Make();
        open();
        // 12 steps of 0.1 make 1.2 seconds.
        for (var i = 0; i < 12; i++) Host.Current.Step(0.1f);           // until all has come in and every picture is there
        window.Screenshot(file);
        world?.Destroy();
        foreach (var screen in canvas.owner.children) screen.Destroy();
        // A step between the removal and the next Save, so that old screens are gone from the next
        // picture.
        Host.Current.Step();
    }

    public static void OpenBattle(Canvas canvas)
    {
        // The controller is made before BattleUI.Instance is used, and the sample values are
        // written after Show, over whatever it has filled in.
        Content.Current["UIController"].Make(canvas.owner);
        var battle = BattleUI.Instance;
        battle.Show(0);
        battle.stageNameText.text = Text("stage_name");
        battle.hpBar.bar.fill = 0.88f;
        battle.hpBar.SetValue(76, 100);
        battle.timer.UpdateTime(48);
        battle.score.text = "1,280";
        battle.ShowObjectives((Text("objective_slimes"), 1, 3), (Text("objective_bun"), 1, 1), (Text("objective_lanterns"), 0, 4));
    }

    /// <summary>
    /// Expects OpenBattle to have run. Only the second button is given an action, which hides the
    /// battle.
    /// </summary>
    public static void AskToLeave() => PopupUI.Instance.Show(Text("leave_title"), Text("leave_text"),
        [new(Text("GameFinishedUI__continue")), new(Text("leave"), () => BattleUI.Instance.Hide(0.3f))], false);

    void OpenShop()
    {
        content["UIController"].Make(canvas.owner);
        var shop = ShopUI.Instance;
        shop.refreshText.text = Text("shop_refresh");
        shop.closingText.text = Text("shop_closing");
        shop.Show(Text("shop_ho"),
        [
            Goods("cedar_slingshot", "C", 1, 30, 0.64f), Goods("paper_plane", "F", 3, 0), Goods("paint_bomb", "SS", 5, 48, 0.16f),
            Goods("rain_umbrella", "D", 1, 5) with { IsSoldOut = true }, Goods("red_lantern", "S", 1, 60, 0.9f), Goods("milk_tea", "E", 2, 12),
        ]);
    }

    /// <summary>
    /// One word yields both text key and model: milk_tea gives item_milk_tea and
    /// models/items/milk_tea. A stock left out is passed on as null.
    /// </summary>
    static Goods Goods(string item, string rarity, int count, int price, float? stock = null)
        => new(Text($"item_{item}"), $"models/items/{item}", rarity, count, price, stock);
}
