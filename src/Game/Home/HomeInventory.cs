using System.Numerics;

namespace Streetlore;

/// <summary>Furnishing: what can be done with the piece in hand.</summary>
public sealed class BoxHomeItemEditPanel : Behaviour
{
    public SceneObject homeObjUI = null!, defaultBtn = null!, greenPutImg = null!, redPutImg = null!;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    static bool IsOneFinger => BoxHomeControl.touchCount <= 1;

    public void Init()
    {
        Home.setup.SaveSelfData();
        Home.UI.SetUI("edit");
        BoxHomeInventoryUI.Instance.Setup();
    }

    public void ShowInventory() => BoxHomeInventoryUI.Instance.Show(0.3f);
    public void HideInventory() { if (BoxHomeInventoryUI.HasInstance) BoxHomeInventoryUI.Instance.Hide(0.3f); }

    /// <summary>The buttons follow the piece on the screen.</summary>
    public void SetMoveGpUI(string look, SceneObject? piece)
    {
        if (piece is not null && Camera.Main is { } eye && eye.OnScreen(piece.worldPosition + Vector3.UnitY) is { Z: > 0 } at) homeObjUI.rect!.screenPosition = new(at.X, at.Y);
        defaultBtn.SetActive(look == "idle");
        greenPutImg.SetActive(look == "move");
        redPutImg.SetActive(look == "cantMove");
    }

    public void RotaBtnOnClick()
    {
        if (!IsOneFinger || Home.setup.currentObj is not { } piece) return;
        BoxHomeFurnitureRota.RotaWithPosition(Home.setup, piece);
        piece.Get<FurnitureObj>()!.ani?.SetTrigger("rota");
        Home.setup.ShowButtons("idle");
    }

    public void InfoBtnOnClick() { if (IsOneFinger && DataCollection.GetItemById(Home.setup.currentObj?.Get<BoxHomeObject>()?.homeObjData._id) is { } item) CardUI.Instance.Show(item); }

    /// <summary>Back into the bag.</summary>
    public void CollectBtnOnClick()
    {
        if (!IsOneFinger || Home.setup.currentObj is not { } piece) return;
        Home.setup.RemoveHomeSpace(piece.Get<BoxHomeObject>()!.homeObjData, true);
        foreach (var seat in piece.Get<FurnitureObj>()!.seats) Home.charactor.furniturePoint.Remove(seat);
        Home.setup.currentObj = null;
        piece.Destroy();
        SetMoveGpUI("close", null);
        BoxHomeInventoryUI.Instance.Setup();
    }

    /// <summary>The copy to go back to stays until the server has agreed.</summary>
    public void ResetBtnOnClick() => Home.UI.confirmPanel.Ask("BoxHome__edit_reset_title".Tr(), "BoxHome__edit_reset_content".Tr(), "cancel".Tr(), "ok".Tr(), () =>
    {
        if (Home.stage != BoxHomeManager.stageType.edit) return;
        Home.setup.SetupHome([]);
        BoxHomeFooter.Save([], Home.setup.LoadSelfData);
    });
}

/// <summary>The furniture that still lies in the bag.</summary>
public sealed class BoxHomeInventoryUI : TypeTabScreen<BoxHomeInventoryUI>
{
    const float Handle = 132, Height = 430, Swipe = 30;

    public List<ItemSlot> itemSlots = [];
    public UiObject panelUiObject = null!;
    public List<ClickReactUIObject> clickReactUIObjects = [];
    public Text emptyText = null!;

    public bool isShowingInventory { get; private set; }
    static BoxHomeSetupManager Room => BoxHomeManager.Instance.setup;
    static float Lowered => Handle - Height;

    protected override void Created()
    {
        base.Created();
        foreach (var handle in clickReactUIObjects) handle.OnDrag += OnDragMenu;
    }

    public void Setup()
    {
        base.Show(0);
        WidgetList.Show(typeButtons, ViewModel.Instance.homeTypes ?? [], (button, type) => button.ShowHomeType(type ?? "", OnPressItemTypeButton));
        ShowKinds();
        if (!isShowingInventory) panelUiObject.rect.anchoredPosition = new(panelUiObject.rect.anchoredPosition.X, Lowered);
    }

    public override void Show(float sec)
    {
        Setup();
        isShowingInventory = true;
        panelUiObject.DoMove(Vector2.Zero, 0.3f, new Vector2(0, Lowered), Ease.InOutCubic);
    }

    /// <summary>Its upper edge stays in view.</summary>
    public override void Hide(float sec)
    {
        if (!isShowingInventory) return;
        isShowingInventory = false;
        panelUiObject.DoMove(new(0, Lowered), sec, null, Ease.InOutCubic);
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

    static int Free(mPlayerItem entry) => entry.count - Room.GetTempItemCountById(entry.itemID);

    public void UpdateItemSlots(string type)
    {
        var list = (ViewModel.Instance.inventory ?? []).Where(entry => Free(entry) > 0 && DataCollection.GetItemById(entry.itemID)?.properties?.furnitureData is { useSpace.Count: > 0 } furniture && (type == "All" || furniture.type == type)).ToList();
        emptyText.owner.SetActive(list.Count == 0);
        WidgetList.Show(itemSlots, list, (slot, entry) => slot.ShowInventorySlot(DataCollection.GetItemById(entry.itemID), entry.count, OnClickedItemSlot, true));
    }

    public void OnClickedItemSlot(ItemSlot slot)
    {
        if (slot.item is not { } item || Room.GetTempItemCountById(item._id) >= ViewModel.Instance.GetPlayerItemCount(item._id)) return;
        Room.ClickToSpawnObj(item);
        Hide(0.3f);
        UpdateItemSlots(selectedTypeButton!.homeType);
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

/// <summary>The first time at home, a few pages tell what one can do there.</summary>
public sealed class HomeOnboardingUI : BaseUI<HomeOnboardingUI>
{
    public List<Image> dots = [];
    public ScrollView scrollRect = null!;
    public Text text = null!;
    public List<string> pages = [];
    public SceneObject skipButton = null!, startButton = null!;
    public int index { get; private set; }

    public void Show()
    {
        Show(0.3f);
        UpdateDot();
    }

    public void UpdateDot()
    {
        foreach (var (i, dot) in dots.Index()) dot.owner.Wear(i == index ? "dot-current" : "dot");
        startButton.SetActive(index + 1 == pages.Count);
        skipButton.SetActive(index + 1 != pages.Count);
        text.text = pages[index].Tr();
    }

    public void OnScroll(float position)
    {
        var page = Math.Clamp((int)MathF.Round(position * (pages.Count - 1)), 0, pages.Count - 1);
        if (page == index) return;
        index = page;
        UpdateDot();
    }

    public void OnPressEnd() => Hide(0.3f);
}
