using System.Numerics;

namespace Streetlore;

/// <summary>What floats over the chosen piece: its buttons, whether it may stand there, or nothing.</summary>
public enum PieceButtons { close, idle, move, cantMove }

/// <summary>Furnishing: what can be done with the piece in hand.</summary>
public sealed class BoxHomeItemEditPanel : Behaviour
{
    public SceneObject closeBtn = null!, openBtn = null!, rotaBtn = null!, infoBtn = null!, collectBtn = null!;
    /// <summary>Follows the piece: its buttons, and whether it may be put down.</summary>
    public SceneObject homeObjUI = null!, defaultBtn = null!, greenPutImg = null!, redPutImg = null!;
    BoxHomeSetupManager setup = null!;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    /// <summary>The one that presses, and no other.</summary>
    static bool IsOneFinger => Home.control.touchCount == 1;

    /// <summary>Not before everything is there, or the rest would be missing from what is saved.</summary>
    public void Init()
    {
        setup = Home.setup;
        if (setup.furnitureSpawn.isLoading) return;
        setup.SaveSelfData();
        Home.UI.SetUI("edit");
        BoxHomeInventoryUI.Instance.Setup();
    }

    public void ShowInventory() => BoxHomeInventoryUI.Instance.Show(0.3f);
    public void HideInventory() { if (BoxHomeInventoryUI.HasInstance) BoxHomeInventoryUI.Instance.Hide(0.3f); }

    /// <summary>Half the width of the buttons over a piece, in canvas units.</summary>
    public const float HalfOfButtons = 78;

    /// <param name="look">None leaves them as they are.</param>
    public void SetMoveGpUI(PieceButtons? look, Vector3 screenPosition)
    {
        var hasButtons = look is PieceButtons.idle || look is null && defaultBtn.active;
        BoxHomeTools.PutOver(homeObjUI.rect!, screenPosition, hasButtons ? HalfOfButtons : 0);
        if (look is null) return;
        defaultBtn.SetActive(look is PieceButtons.idle);
        greenPutImg.SetActive(look is PieceButtons.move);
        redPutImg.SetActive(look is PieceButtons.cantMove);
    }

    // ---- its buttons

    public void CloseBtnOnClick() { if (IsOneFinger) HideInventory(); }

    public void RotaBtnOnClick()
    {
        if (!IsOneFinger || setup.currentObj is not { } piece) return;
        setup.furnitureRota.RotaWithPosition(piece, true);
        piece.Get<FurnitureObj>()!.ani?.SetTrigger("rota");
    }

    public void InfoBtnOnClick()
    {
        if (IsOneFinger && DataCollection.GetItemById(setup.currentObj?.Get<BoxHomeObject>()?.homeObjData._id) is { } item)
            CardUI.Instance.Show(item);
    }

    /// <summary>Back into the bag, and whoever sat on it has to go.</summary>
    public void CollectBtnOnClick()
    {
        if (!IsOneFinger || setup.currentObj is not { } piece) return;
        setup.RemoveHomeSpace(piece.Get<BoxHomeObject>()!.homeObjData, true);
        foreach (var place in piece.Get<FurnitureObj>()!.mesh?.Get<BoxHomeFurnitureObjMesh>()?.point ?? [])
            Home.charactor.furniturePoint.Remove(place.point);
        setup.currentObj = null;
        piece.Destroy();
        SetMoveGpUI(PieceButtons.close, default);
        BoxHomeInventoryUI.Instance.Refresh();
    }

    /// <summary>The copy to go back to stays until the server has agreed.</summary>
    public void ResetBtnOnClick()
    {
        var panel = Home.UI.confirmPanel;
        panel.Init("BoxHome__edit_reset_title".Tr(), "BoxHome__edit_reset_content".Tr(), "cancel".Tr(), "ok".Tr(), panel.Hide, () =>
        {
            if (Home.stage != BoxHomeManager.stageType.edit) return;
            setup.SetupHome([]);
            panel.Hide();
            BoxHomeFooter.Save(setup.LoadSelfData);
        });
    }
}

/// <summary>The furniture that still lies in the bag.</summary>
public sealed class BoxHomeInventoryUI : TypeTabScreen<BoxHomeInventoryUI>
{
    const float Handle = 132, Above = 92, Swipe = 30;

    public List<ItemSlot> itemSlots = [];
    public UiObject panelUiObject = null!;
    public List<ClickReactUIObject> clickReactUIObjects = [];
    public Text emptyText = null!;
    public SceneObject openArrow = null!, closeArrow = null!;

    public bool isShowingInventory
    {
        get;
        private set
        {
            field = value;
            var beside = BoxHomeManager.Instance.UI.itemEditPanel;
            foreach (var button in (SceneObject[])[openArrow, beside.openBtn]) button.SetActive(!value);
            foreach (var button in (SceneObject[])[closeArrow, beside.closeBtn]) button.SetActive(value);
        }
    }

    CanvasRect panelRt => panelUiObject.rect;
    static float Height => Common.GetScreenSize().Y - Common.GetSafeAreaTopHeight() - Above;
    static BoxHomeSetupManager Room => BoxHomeManager.Instance.setup;
    Vector2 Lowered => new(0, Handle - Height + Common.GetSafeAreaBottomHeight());

    protected override void Created()
    {
        base.Created();
        Frame();
        foreach (var handle in clickReactUIObjects) handle.OnDrag += OnDragMenu;
    }

    /// <summary>In a window of another height its edge stays where it can be reached, and below the buttons.</summary>
    protected override void Frame()
    {
        if (panelRt.sizeDelta.Y == Height) return;
        panelRt.sizeDelta = panelRt.sizeDelta with { Y = Height };
        if (!isShowingInventory) panelUiObject.DoMove(Lowered, 0);
    }

    public void Setup()
    {
        base.Show(0);
        WidgetList.Show(typeButtons, ViewModel.Instance.homeTypes ?? [],
            (button, type) => button.ShowHomeType(type ?? "", OnPressItemTypeButton));
        ShowKinds();
        Hide(0);
    }

    public override void Show(float sec)
    {
        Setup();
        isShowingInventory = true;
        panelUiObject.DoMove(Vector2.Zero, 0.3f, new Vector2(0, -Height), Ease.InOutCubic);
    }

    /// <summary>Its upper edge stays in view.</summary>
    public override void Hide(float sec)
    {
        isShowingInventory = false;
        panelUiObject.DoMove(Lowered, sec, null, Ease.InOutCubic);
    }

    /// <summary>Nobody furnishes any more.</summary>
    public void Close()
    {
        isShowingInventory = false;
        base.Hide(0);
    }

    public void OnPressInventoryButton()
    {
        if (isShowingInventory) Hide(0.3f);
        else Show(0.3f);
    }

    public void OnPressClose() => Hide(0.3f);
    public void Refresh() { if (selectedTypeButton is { } tab) UpdateItemSlots(tab.homeType); }

    static int Free(mPlayerItem entry) => entry.count - Room.GetTempItemCountById(entry.itemID);

    public void UpdateItemSlots(string type)
    {
        bool IsOfType(string? item)
            => DataCollection.GetItemById(item)?.properties?.furnitureData is { useSpace.Count: > 0 } furniture
                && (type == "All" || furniture.type == type);
        var list = (ViewModel.Instance.inventory ?? []).Where(entry => Free(entry) > 0 && IsOfType(entry.itemID)).ToList();
        emptyText.owner.SetActive(list.Count == 0);
        emptyText.text = "BoxHome__edit_noItem".Tr();
        WidgetList.Show(itemSlots, list, (slot, entry) =>
        {
            slot.ShowInventorySlot(DataCollection.GetItemById(entry.itemID), entry.count, OnClickedItemSlot, true);
            slot.SetStatus(ItemSlot.Status.Normal);
        });
    }

    public void OnClickedItemSlot(ItemSlot slot)
    {
        if (slot.item is not { } item || Room.GetTempItemCountById(item._id) >= ViewModel.Instance.GetPlayerItemCount(item._id)) return;
        Room.ClickToSpawnObj(item);
        BoxHomeManager.Instance.UI.itemEditPanel.HideInventory();
    }

    protected override void ShowKind(InventoryItemTypeButton tab) => UpdateItemSlots(tab.homeType);

    public void OnDragMenu(GenericTouch touch)
    {
        var down = touch.startPosition.Y - touch.position.Y;
        if (touch.cancelled || MathF.Abs(down) <= Swipe) return;
        touch.Cancel();
        if (down > 0) Hide(0.3f);
        else Show(0.3f);
    }
}

/// <summary>A slot that puts its piece straight into the room.</summary>
public sealed class BoxHomeItemSlot : ItemSlot
{
    public override void OnClick(GenericTouch touch)
    {
        if (item is null) return;
        BoxHomeManager.Instance.setup.ClickToSpawnObj(item);
        BoxHomeManager.Instance.UI.itemEditPanel.HideInventory();
    }
}

/// <summary>Such a slot in a list, and what lies in it.</summary>
public sealed class BoxHomeInventorySlot : UiObject
{
    public BoxHomeItemSlot itemSlot = null!;
    public mItemBlueprint? item { get; private set; }

    public void Show(mItemBlueprint item, int count)
    {
        this.item = item;
        itemSlot.ShowInventorySlot(item, count, null, true);
    }
}

/// <summary>Names a kind of furniture above its slots. It answers no finger.</summary>
public sealed class BoxHomeInventoryItemTypeButton : Behaviour
{
    public Image icon = null!;
    public Text text = null!;
    public mItemType? itemType { get; private set; }

    public void Show(mItemType itemType)
    {
        this.itemType = itemType;
        (icon.picture, text.text) = (itemType.name.GetIcon(), itemType.displayName.GetValue() ?? "");
    }
}
