using SkiaSharp;

namespace Streetlore;

/// <summary>The neighbours who belong to the player.</summary>
public sealed class NftInventoryUI : BaseUI<NftInventoryUI>
{
    public NftInventoryRow listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public SceneObject noNftObject = null!, moreButton = null!;
    public Text countText = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        var citizens = ViewModel.Instance.citizens ?? [];
        customListView.Init(scrollRect, NftInventoryRow.Split(citizens), listItem);
        countText.text = $"{citizens.Count}";
        noNftObject.SetActive(citizens.Count == 0);
        moreButton.SetActive(AppConfig.Get<string?>(AppConfig.Key.CITIZEN_MORE_URL).NotEmpty());
    }

    public void OnPressMore() => Common.OpenUrl(AppConfig.Get<string?>(AppConfig.Key.CITIZEN_MORE_URL));
}

/// <summary>Three of them.</summary>
public sealed class NftInventoryRow : CustomListViewItem
{
    public List<NftItem> nftItems = [];

    public static List<List<mCitizen>> Split(List<mCitizen>? citizens) => [.. (citizens ?? []).Chunk(3).Select(row => row.ToList())];

    /// <summary>Among one's own they can be looked at; elsewhere they are chosen.</summary>
    public override void UpdateLayout(object data)
    {
        var (citizens, fromInventory) = ((List<mCitizen>)data, TouchManager.Above<NftInventoryUI>(owner) is not null);
        foreach (var (i, item) in nftItems.Index())
        {
            item.owner.SetActive(i < citizens.Count);
            if (i < citizens.Count) item.Show(citizens[i], fromInventory);
        }
    }
}

public sealed class NftItem : Behaviour
{
    static readonly SKColor Away = new(96, 96, 96);

    public CustomRawImage image = null!;
    public SceneObject busyGroup = null!, restGroup = null!, chosenMark = null!;
    public Text nameText = null!;

    mCitizen data = null!;
    bool fromInventory, isSelected, isBusy;

    public void Show(mCitizen data, bool fromInventory)
    {
        this.data = data;
        this.fromInventory = fromInventory;
        isSelected = false;
        isBusy = !fromInventory && data.status == "task";
        owner.SetActive(true);
        image.SetImageUrl(data.citizen.imageURL);
        nameText.text = data.citizen.nftID ?? "";
        UpdateStatus();
    }

    protected override void Frame()
    {
        if (!fromInventory && SelectNftUI.HasInstance)
            SetSelected(SelectNftUI.Instance.selectedCitizens.Exists(citizen => citizen.id == data.id));
    }

    public void SetSelected(bool value) => Set(ref isSelected, value);
    public void SetBusy(bool value) => Set(ref isBusy, value);

    void Set(ref bool flag, bool value)
    {
        if (flag == value) return;
        flag = value;
        UpdateStatus();
    }

    public void UpdateStatus()
    {
        image.owner.Get<Image>()!.color = isBusy || isSelected ? Away : SKColors.White;
        busyGroup.SetActive(isBusy);
        chosenMark.SetActive(isSelected);
        restGroup.SetActive(false);                         // nobody has to rest yet
    }

    public void OnPress()
    {
        if (isBusy || isSelected) return;
        if (fromInventory) NftDetailsUI.Instance.Show(data);
        else if (SelectNftUI.Instance.selectedCitizensCount < SelectNftUI.MostMembers)
            NftEquipItemPopup.Instance.Show(data, (citizen, items) => SelectNftUI.Instance.OnSelected(citizen!, items));
    }
}

/// <summary>One neighbour: looks, habits and numbers.</summary>
public sealed class NftDetailsUI : BaseUI<NftDetailsUI>
{
    public CustomRawImage image = null!;
    public Text nameText = null!, descriptionText = null!;
    public SceneObject partsSection = null!, attributesSection = null!;
    public List<NftDetailsPartsItem> parts = [], attributes = [];

    public void Show(mCitizen data)
    {
        Show(0.3f);
        var citizen = data.citizen;
        image.SetImageUrl(citizen.imageURL);
        nameText.text = citizen.nftID ?? "";
        descriptionText.text = ViewModel.Instance.GetCitizenDescription(citizen.collectionName);
        partsSection.SetActive(citizen.partData.Count > 0);
        WidgetList.Show(parts, citizen.partData, (row, part) => row.Show(part));
        attributesSection.SetActive(citizen.data.Count > 0);
        WidgetList.Show(attributes, citizen.data, (row, attribute) => row.Show(attribute));
    }
}

public sealed class NftDetailsPartsItem : Behaviour
{
    public Text partsTypeText = null!, partsNameText = null!;
    /// <summary>For how many share a trait; nobody counts them.</summary>
    public Text percentageText = null!;

    public void Show(mCitizenPartData part) => Show(part.name, part.value);
    public void Show(mCitizenData attribute) => Show(attribute.name, $"{attribute.value}");

    void Show(string name, string? value)
    {
        owner.SetActive(true);
        (partsTypeText.text, partsNameText.text) = (name, value ?? "");
        percentageText.owner.SetActive(false);
    }
}
