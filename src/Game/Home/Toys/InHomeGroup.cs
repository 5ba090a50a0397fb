/*
 * Wires the buttons and panels of the toy house and switches between its modes. InHomeGroup
 * registers with InHomeManager when created and sorts its listed objects into fields by name; Init
 * then hooks up the clicks. A click mostly toggles a panel, setting up the page on it if there is
 * one, or calls UISetActive to change the mode. The chest page asks before it has the setup
 * manager bring out a toy, and the visit page switches to the visit mode.
 */
namespace Streetlore;

/// <summary>All controls of the toy house. They find their place by their names, once.</summary>
public sealed class InHomeGroup : Behaviour
{
    /// <summary>
    /// MatchObj empties this once the fields are set, so its count tells whether there is still
    /// something to match.
    /// </summary>
    public List<SceneObject> obj = [];

    Button? menuBtn, backpackBtn, giftBtn, comboBtn, helpBtn, charatorBtn, homeShopBtn, viewBtn, exitBtn;
    Button? visitIdBtn, visitBtn, likeBtn, backBtn, searchVisitBtn, randomVisitBtn;
    SceneObject? menuGp, giftGp, comboGp, helpGp, charactorGp, homeShopGp, visitIdGp, visitGp, bottomEditBtnGp, bottomVisitBtnGp;
    public SceneObject? backpackGp { get; private set; }
    public SceneObject? moveBtnGp { get; private set; }
    public SceneObject? infoGp { get; private set; }
    public CanvasRect? homeObjUI { get; private set; }

    /// <summary>
    /// Looked up anew at each use, so the manager has to exist when a button is pressed, not yet
    /// when the group is created.
    /// </summary>
    static InHomeSetupManager Setup => InHomeManager.instance!.inHomeSetupManager;

    protected override void Created()
    {
        InHomeManager.instance?.inHomeGroup = this;
        MatchObj();
    }

    public void Init()
    {
        // Finds an empty list if Created has already matched; it matters when obj was filled only
        // afterwards.
        MatchObj();
        menuBtn?.onClick.Set(() => Toggle(menuGp));
        visitIdBtn?.onClick.Set(() => Toggle(visitIdGp));
        visitBtn?.onClick.Set(() => Toggle<InHomeVisitPage>(visitGp, page => page.Init()));
        SetupMenuBtn();
        randomVisitBtn?.onClick.Set(() => UISetActive("visit", true));
        searchVisitBtn?.onClick.Set(() => UISetActive("visit", true));
        likeBtn?.onClick.Set(() => { });
        backBtn?.onClick.Set(() => UISetActive("home", true));
    }

    void SetupMenuBtn()
    {
        backpackBtn?.onClick.Set(() => Toggle<InHomeBackPackPage>(backpackGp, page => page.Init()));
        charatorBtn?.onClick.Set(() => Toggle<InHomeCharactorBackpackGp>(charactorGp, page => page.Init()));
        viewBtn?.onClick.Set(() =>
        {
            Setup.StageButton(0);
            // No line in UISetActive asks for "view", so all six things it switches by mode are
            // hidden, while false leaves open panels as they are.
            UISetActive("view", false);
        });
        exitBtn?.onClick.Set(() => Log.Note("exit"));
    }

    void MatchObj()
    {
        // Searching the emptied list again would overwrite every field with null.
        if (obj.Count == 0) return;
        // The name has to match exactly, and the first match counts. A missing one leaves null,
        // which the code here skips with ?. when it uses the field.
        SceneObject? Panel(string name) => obj.Find(thing => thing.name == name);
        Button? Pressed(string name) => Panel(name)?.Get<Button>();

        menuBtn = Pressed("_menuBtn");
        backpackBtn = Pressed("_backpackBtn");
        giftBtn = Pressed("_giftBtn");
        comboBtn = Pressed("_comboBtn");
        helpBtn = Pressed("_helpBtn");
        charatorBtn = Pressed("_charatorBtn");
        homeShopBtn = Pressed("_homeShopBtn");
        viewBtn = Pressed("_viewBtn");
        exitBtn = Pressed("_exitBtn");
        visitIdBtn = Pressed("_visitIdBtn");
        visitBtn = Pressed("_visitBtn");
        likeBtn = Pressed("_likeBtn");
        backBtn = Pressed("_backBtn");
        searchVisitBtn = Pressed("_searchVisitBtn");
        randomVisitBtn = Pressed("_randomVisitBtn");
        menuGp = Panel("_menuGp");
        backpackGp = Panel("_backpackGp");
        giftGp = Panel("_giftGp");
        comboGp = Panel("_comboGp");
        helpGp = Panel("_helpGp");
        charactorGp = Panel("_charactorGp");
        homeShopGp = Panel("_homeShopGp");
        visitIdGp = Panel("_visitIdGp");
        visitGp = Panel("_visitGp");
        moveBtnGp = Panel("_moveBtnGp");
        bottomEditBtnGp = Panel("_bottomEditBtnGp");
        bottomVisitBtnGp = Panel("_bottomVisitBtnGp");
        infoGp = Panel("_infoGp");
        homeObjUI = Panel("_homeObjUI")?.rect;
        obj = [];
    }

    // ---- for the controls in its template

    public void MoveBtnClick(string type) => Setup.MoveBtnClick(type);
    public void createModeMoveButton(string s) => Setup.createModeMoveButton(s);
    public void BeginDrag() => Setup.BeginDrag();
    public void EndDrag() => Setup.EndDrag();
    public void Leave() => QimSceneTransitHandler.Instance.LoadIntoBoxHomeScene();

    static void Toggle(SceneObject? panel) => panel?.SetActive(!panel.active);

    static void Toggle<T>(SceneObject? panel, Action<T> shown) where T : Behaviour
    {
        Toggle(panel);
        // Tested after the flip, so the page is set up each time its panel opens and not when it
        // closes.
        if (panel is { active: true } && panel.Get<T>() is { } page) shown(page);
    }

    /// <summary>Each of them belongs to one mode. The chest of furniture stays open until something comes out of it.</summary>
    public void UISetActive(string type, bool disableDialogBool)
    {
        // Exactly the controls of the given mode remain: "home" shows the menu button and the
        // bottom edit buttons and hides the other four.
        menuBtn?.owner.SetActive(type == "home");
        bottomEditBtnGp?.SetActive(type == "home");
        infoGp?.SetActive(type == "info");
        moveBtnGp?.SetActive(type == "move");
        visitIdBtn?.owner.SetActive(type == "visit");
        bottomVisitBtnGp?.SetActive(type == "visit");
        if (!disableDialogBool) return;
        foreach (var dialog in (SceneObject?[])[menuGp, visitGp, charactorGp]) dialog?.SetActive(false);
    }
}

/// <summary>The chest: one button a toy, and a question before it comes out.</summary>
public sealed class InHomeBackPackPage : Behaviour
{
    public SceneObject backpackDialog = null!, spawnButtonGp = null!;
    public Button backpackDialogConfirmBtn = null!, backpackDialogBackBtn = null!;

    public void Init()
    {
        backpackDialog.SetActive(false);                    // an old question would hide the toys
        // Each round has its own i, so the third button brings out toy 2. The outer action only
        // opens the question; Spawn waits inside the inner one until it is confirmed.
        foreach (var (i, child) in spawnButtonGp.children.Index()) child.Get<Button>()?.onClick.Set(() => OpenDialog(() => Spawn(i)));
        backpackDialogBackBtn.onClick.Set(() => backpackDialog.SetActive(false));
    }

    void OpenDialog(Action confirm)
    {
        backpackDialog.SetActive(true);
        // One confirm button serves all the toys, so its action is set at each opening, for the
        // toy just tapped.
        backpackDialogConfirmBtn.onClick.Set(() =>
        {
            // Comes before the hiding, so if spawning throws, the page and its question stay open.
            confirm();
            owner.SetActive(false);
            backpackDialog.SetActive(false);
        });
    }

    public void Spawn(int i) => InHomeManager.instance!.inHomeSetupManager.ClickToSpawnObj(i);
    public void ChangeType(string type) => Log.Note(type);
}

/// <summary>Whom one could visit. Everybody leads to the same door so far.</summary>
public sealed class InHomeVisitPage : Behaviour
{
    public InputField? searchId;
    public List<Button> btns = [];

    public void Init()
    {
        // With false the visit panel stays open after the choice, whereas the search and random
        // buttons pass true and close it.
        foreach (var button in btns) button.onClick.Set(() => InHomeManager.instance!.inHomeGroup.UISetActive("visit", false));
    }
}
