using System.Globalization;

namespace Streetlore;

/// <summary>The form that goes with the pictures. The server says which fields it has.</summary>
public sealed class SnapCampaignUploadPreviewUI : BaseUI<SnapCampaignUploadPreviewUI>
{
    public Text titleText = null!;
    public List<SnapCampaignUploadPreviewImages> images = [];
    public List<SnapCampaignUploadPreviewTextField> textFields = [], largeTextFields = [];
    public List<SnapCampaignUploadPreviewDropDown> dropDowns = [];
    public List<SnapCampaignUploadPreviewStaticText> staticTexts = [];
    mSnapCampaignDetail data = null!;

    readonly Dictionary<string, SnapFormField> _fields = [];

    public void Show(mSnapCampaignDetail data)
    {
        this.data = data;
        Show(0.3f);
        titleText.text = data.displayName.GetValue() ?? "";
        foreach (var field in images.Concat<SnapFormField>(textFields).Concat(largeTextFields).Concat(dropDowns).Concat(staticTexts)) field.owner.SetActive(false);
        _fields.Clear();
        foreach (var (i, structure) in data.structure.Index())
        {
            SnapFormField? field = structure.type switch
            {
                "dropDown" => Free(dropDowns), "text" or "float" or "textDate" => Free(textFields), "textLarge" => Free(largeTextFields), "uploadImage" => Free(images), "staticText" => Free(staticTexts), _ => null,
            };
            if (field is null) continue;
            field.owner.SetActive(true);
            field.owner.SetParent(field.owner.parent, i);
            field.Show(structure, data);
            _fields[structure.name ?? ""] = field;
        }
        RefreshContentFitters();
    }

    static T Free<T>(List<T> pool) where T : Behaviour
    {
        if (pool.Find(field => !field.owner.active) is { } free) return free;
        WidgetList.Grow(pool, pool.Count + 1);
        return pool[^1];
    }

    // ---- handing it in

    public void OnPressOk()
    {
        var (body, pictures) = (new JsonObject(), new List<Picture>());
        foreach (var structure in data.structure)
        {
            if (structure.type == "staticText") continue;
            var value = _fields.GetValueOrDefault(structure.name ?? "")?.Value;
            if (Take(structure, value, body, pictures) is not { } problem) continue;
            UIController.Instance.ShowPopup(null, problem.Tr() + structure.title.GetValue());
            return;
        }
        UIController.Instance.ShowPopup2(null, "snap_campaign_submit_confirmation".Tr(), new("Generic__confirm".Tr(), () => Submit(pictures, body)), true);
    }

    /// <summary>Puts a value where it belongs, or says what is wrong with it.</summary>
    public static string? Take(mSnapCampaignDetailStructure structure, object? value, JsonObject body, List<Picture> pictures)
    {
        const string Missing = "please_enter";
        var name = structure.name ?? "";
        if (value is List<Picture> some)
        {
            pictures.AddRange(some);
            return some.Count == 0 && !structure.optional ? Missing : null;
        }
        var text = value as string ?? "";
        if (text == "") return structure.optional ? null : Missing;
        body[name] = text;
        if (structure.optional) return null;
        if (structure.type == "textDate") return DateTime.TryParseExact(text, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _) ? null : Missing;
        if (structure.type != "float") return null;
        // Prices are written in many ways: "HK$100" means a hundred.
        if (!double.TryParse(string.Concat(text.ToLowerInvariant().Where(letter => letter is not ('h' or 'k' or '$'))), NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.CurrentCulture, out var number)) return "please_enter_the_correct";
        body[name] = number;
        return null;
    }

    void Submit(List<Picture> pictures, JsonObject body)
    {
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.SubmitSnapMission(data.snapCampaignID ?? "", data.id ?? "", pictures, body, details =>
        {
            LoadingUI.Instance.Hide(1);
            if (SnapCampaignDetailUI.HasInstance) SnapCampaignDetailUI.Instance.UpdateLayout(details);
            if (this.IsAlive()) Hide(0.3f);
        });
    }
}

/// <summary>A field of the form. Its value is a text or a list of pictures; none while it is empty.</summary>
public abstract class SnapFormField : Behaviour
{
    protected mSnapCampaignDetailStructure structure { get; private set; } = null!;

    public virtual object? Value => null;

    public virtual void Show(mSnapCampaignDetailStructure structure, mSnapCampaignDetail data) => this.structure = structure;
}

public sealed class SnapCampaignUploadPreviewStaticText : SnapFormField
{
    public Text text = null!;

    public override void Show(mSnapCampaignDetailStructure structure, mSnapCampaignDetail data)
    {
        base.Show(structure, data);
        text.text = structure.title.GetValue() ?? "";
    }
}

public sealed class SnapCampaignUploadPreviewTextField : SnapFormField
{
    public InputField inputField = null!;
    public override object? Value => inputField.text;

    public override void Show(mSnapCampaignDetailStructure structure, mSnapCampaignDetail data)
    {
        base.Show(structure, data);
        inputField.placeholder = structure.title.GetValue() + (structure.type == "textDate" ? " (2026-01-31)" : "");
        inputField.text = "";
    }
}

public sealed class SnapCampaignUploadPreviewDropDown : SnapFormField
{
    public Text titleText = null!, valueText = null!;
    mSnapCampaignDetailStructureData? selectedData;

    public override object? Value => selectedData?.id;

    public override void Show(mSnapCampaignDetailStructure structure, mSnapCampaignDetail data)
    {
        base.Show(structure, data);
        selectedData = null;
        titleText.text = structure.title.GetValue() ?? "";
        valueText.text = "please_select".Tr();
    }

    public void OnPress() => DropdownUI.Instance.Show(structure.title.GetValue() ?? "", option =>
    {
        selectedData = structure.list.Find(entry => entry.id == option.id) ?? selectedData;
        valueText.text = selectedData?.name ?? "";
    }, structure.list.ConvertAll(entry => new DropdownData(entry.id ?? "", entry.name ?? "", entry == selectedData, Align.Center)));
}

/// <summary>Room for one picture, or for several.</summary>
public sealed class SnapCampaignUploadPreviewImages : SnapFormField
{
    public List<SnapCampaignUploadPreviewImage> images = [];
    public Text titleText = null!, descriptionText = null!;

    public override object? Value => images.Select(slot => slot.texture).OfType<Picture>().ToList();

    public override void Show(mSnapCampaignDetailStructure structure, mSnapCampaignDetail data)
    {
        base.Show(structure, data);
        titleText.Say(structure.title.GetValue());
        descriptionText.Say(structure.description?.GetValue());
        WidgetList.Show(images, [.. Enumerable.Repeat(data, Math.Max(1, structure.multiple))], (slot, mission) => slot.Show(mission));
    }
}

public sealed class SnapCampaignUploadPreviewImage : Behaviour
{
    public Image image = null!;
    public SceneObject addButton = null!, imageGroup = null!;
    mSnapCampaignDetail data = null!;

    public Picture? texture { get; private set; }

    public void Show(mSnapCampaignDetail data)
    {
        this.data = data;
        Put(null);
    }

    void Put(Picture? picture)
    {
        texture = image.picture = picture;
        addButton.SetActive(picture is null);
        imageGroup.SetActive(picture is not null);
    }

    public void OnPressAdd() => Common.ShowPickImagePopup(this, Put, 1000, 1000, data.cameraEnabled, data.galleryEnabled);
    public void OnPressDelete() => Put(null);
}
