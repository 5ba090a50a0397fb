/*
 * Builds an upload form from the structure list of a mission, checks what was entered and sends
 * it. Show hides the pooled fields, then takes one for each entry of a known type and places it by
 * its index. The fields report changes through callbacks into dict, keyed by field name. OnPressOk
 * runs Take over the structure, which sorts the values into a JSON body and a list of pictures,
 * and after a confirmation Submit sends both. The answer updates the campaign page and closes the
 * form.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>The form that goes with the pictures. The server says which fields it has.</summary>
public sealed class SnapCampaignUploadPreviewUI : BaseUI<SnapCampaignUploadPreviewUI>
{
    /// <summary>
    /// Keys for Tr(); OnPressOk puts the title of the field after the translated text.
    /// </summary>
    const string Missing = "please_enter", Wrong = "please_enter_the_correct";

    public Text titleText = null!;
    public List<SnapCampaignUploadPreviewImages> images = [];
    public List<SnapCampaignUploadPreviewTextField> textFields = [], largeTextFields = [];
    public List<SnapCampaignUploadPreviewDropDown> dropDowns = [];
    public List<SnapCampaignUploadPreviewStaticText> staticTexts = [];
    public SceneObject uploadButton = null!;
    mSnapCampaignDetail data = null!;
    /// <summary>What has been entered, by the names of the fields: a text, an option or pictures.</summary>
    Dictionary<string, object?> dict = [];

    /// <summary>
    /// A fresh dict drops what was entered for the mission before. The hiding must come before the
    /// loop, because GetInactive hands out hidden fields.
    /// </summary>
    public void Show(mSnapCampaignDetail data)
    {
        (dict, this.data) = ([], data);
        Show(0.3f);
        titleText.text = data.displayName.GetValue() ?? "";
        WidgetList.HideAll(images);
        WidgetList.HideAll(textFields);
        WidgetList.HideAll(largeTextFields);
        WidgetList.HideAll(dropDowns);
        WidgetList.HideAll(staticTexts);
        // Entries of a type without a case get no field, but still count in i.
        foreach (var (i, structure) in data.structure.Index())
            switch (structure.type)
            {
                case "dropDown": GetInactiveDropDown().Show(i, structure, OnSelected); break;
                case "text" or "float" or "textDate": GetInactiveTextField().Show(i, structure, OnEndEdit); break;
                case "textLarge": GetInactiveLargeTextField().Show(i, structure, OnEndEdit); break;
                case "uploadImage": GetInactiveImage().Show(i, structure, data, OnUpdatedImages); break;
                case "staticText": GetInactiveStaticText().Show(i, structure); break;
            }
        RefreshContentFitters();
    }

    public SnapCampaignUploadPreviewDropDown GetInactiveDropDown() => GetInactive(dropDowns);
    public SnapCampaignUploadPreviewTextField GetInactiveTextField() => GetInactive(textFields);
    public SnapCampaignUploadPreviewTextField GetInactiveLargeTextField() => GetInactive(largeTextFields);
    public SnapCampaignUploadPreviewImages GetInactiveImage() => GetInactive(images);
    public SnapCampaignUploadPreviewStaticText GetInactiveStaticText() => GetInactive(staticTexts);

    /// <summary>
    /// Takes a hidden field or grows the pool by one. The Show that follows activates the field;
    /// without it the next call would get the same one again.
    /// </summary>
    static T GetInactive<T>(List<T> pool) where T : Behaviour
    {
        if (pool.Find(field => !field.owner.active) is { } free) return free;
        WidgetList.Grow(pool, pool.Count + 1);
        return pool[^1];
    }

    /// <summary>
    /// These three handlers fill dict, so a value in it is an option, a text or a list of pictures;
    /// the cast to string in Take relies on that.
    /// </summary>
    public void OnSelected(mSnapCampaignDetailStructure item, mSnapCampaignDetailStructureData? data) => dict[item.name ?? ""] = data;
    public void OnEndEdit(mSnapCampaignDetailStructure item, string data) => dict[item.name ?? ""] = data;
    public void OnUpdatedImages(mSnapCampaignDetailStructure item, List<Picture?> textures) => dict[item.name ?? ""] = textures;

    // ---- handing it in

    public void OnPressOk()
    {
        // Built anew at each press, so a try that failed leaves nothing behind. The first field
        // with a problem ends the check.
        var (body, pictures) = (new JsonObject(), new List<Picture>());
        foreach (var structure in data.structure)
        {
            if (Take(structure, dict.GetValueOrDefault(structure.name ?? ""), body, pictures) is not { } problem) continue;
            UIController.Instance.ShowPopup(null, problem.Tr() + structure.title.GetValue());
            return;
        }
        UIController.Instance.ShowPopup2(null, "snap_campaign_submit_confirmation".Tr(), new("ok".Tr(), () => Submit(pictures, body)),
            true);
    }

    /// <summary>Puts a value where it belongs, or says what is wrong with it. What is optional goes along as it was entered.</summary>
    static string? Take(mSnapCampaignDetailStructure structure, object? value, JsonObject body, List<Picture> pictures)
    {
        var name = structure.name ?? "";
        if (structure.type == "staticText") return null;
        // The type of the value decides here, not that of the field. A field nobody touched isn't
        // in dict and comes as null.
        switch (value)
        {
            case null: return structure.optional ? null : Missing;
            case List<Picture?> some:
                // The list is shared by the image fields, so its length before tells whether this
                // one added anything: with 2 pictures there already and only empty slots here, it
                // stays at 2 and a required field is missing.
                var before = pictures.Count;
                pictures.AddRange(some.OfType<Picture>());
                return pictures.Count > before || structure.optional ? null : Missing;
            case mSnapCampaignDetailStructureData option:
                body[name] = option.id;
                return null;
        }
        var text = (string)value;
        // Required text must not be empty, and a date must exist and have exactly the form below:
        // a 30 February is refused. Optional text skips these checks, so an optional float is sent
        // as text and not as a number.
        if (!structure.optional)
        {
            if (text == "" || structure.type == "textDate"
                && !DateTime.TryParseExact(text, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _)) return Missing;
            if (structure.type == "float")
            {
                // Prices are written in many ways: "HK$100" means a hundred.
                var digits = string.Concat(text.ToLowerInvariant().Where(letter => letter is not ('h' or 'k' or '$')));
                // "HK$1,200" has become "1,200" by now, which gives 1200 where the current culture
                // puts commas between thousands. IsFinite turns away input such as "nan", which
                // parses but is no number JSON can hold.
                if (!double.TryParse(digits, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.CurrentCulture, out var number)
                    || !double.IsFinite(number)) return Wrong;
                body[name] = number;
                return null;
            }
        }
        body[name] = text;
        return null;
    }

    void Submit(List<Picture> pictures, JsonObject body)
    {
        void Send(Action<List<mSnapCampaignDetail>> next)
            => ViewModel.Instance.SubmitSnapMission(data.snapCampaignID ?? "", data.id ?? "", pictures, body, next);
        // The answer is the new list of missions, which goes to the campaign page if there is one.
        // The form may be gone by then, so it checks before it hides.
        Cover.Over<List<mSnapCampaignDetail>>(Send, details =>
        {
            SnapCampaignDetailUI.Here?.UpdateLayout(details);
            if (this.IsAlive()) Hide(0.3f);
        });
    }
}

/// <summary>A field of the form, at its place among the others.</summary>
public abstract class SnapFormField : Behaviour
{
    protected mSnapCampaignDetailStructure structure { get; private set; } = null!;

    /// <summary>
    /// The common start of a field's Show. Activating the owner marks the field as taken for
    /// GetInactive. The index restores the order of the structure, since the fields come from
    /// separate pools.
    /// </summary>
    protected void Place(int index, mSnapCampaignDetailStructure structure)
    {
        this.structure = structure;
        owner.SetActive(true);
        owner.SetParent(owner.parent, index);
    }
}

/// <summary>
/// Has no callback, so nothing of it reaches dict; Take passes over its type as well.
/// </summary>
public sealed class SnapCampaignUploadPreviewStaticText : SnapFormField
{
    public Text text = null!;

    public void Show(int index, mSnapCampaignDetailStructure structure)
    {
        Place(index, structure);
        text.text = structure.title.GetValue() ?? "";
    }
}

/// <summary>
/// Used for both textFields and largeTextFields. The handler gets the structure along with the
/// text, so the form knows under which name to keep it.
/// </summary>
public sealed class SnapCampaignUploadPreviewTextField : SnapFormField
{
    public InputField inputField = null!;
    Action<mSnapCampaignDetailStructure, string>? onEndEdit;

    public void Show(int index, mSnapCampaignDetailStructure structure, Action<mSnapCampaignDetailStructure, string> onEndEdit)
    {
        Place(index, structure);
        this.onEndEdit = onEndEdit;
        (inputField.placeholder, inputField.text) = (structure.title.GetValue() ?? "", "");
    }

    public void OnEndEdit(string value) => onEndEdit?.Invoke(structure, value);
}

/// <summary>
/// Opens the shared DropdownUI on a press, and turns the option chosen there back into the
/// structure's own entry by its id.
/// </summary>
public sealed class SnapCampaignUploadPreviewDropDown : SnapFormField
{
    public Text titleText = null!, valueText = null!;
    mSnapCampaignDetailStructureData? selectedData;
    Action<mSnapCampaignDetailStructure, mSnapCampaignDetailStructureData?>? onSelected;

    public void Show(int index, mSnapCampaignDetailStructure structure,
        Action<mSnapCampaignDetailStructure, mSnapCampaignDetailStructureData?> onSelected)
    {
        Place(index, structure);
        this.onSelected = onSelected;
        (titleText.text, valueText.text) = (structure.title.GetValue() ?? "", "please_select".Tr());
    }

    public void OnPress() => DropdownUI.Instance.Show(structure.title.GetValue() ?? "", option =>
    {
        // An id that isn't in the list keeps the earlier choice.
        selectedData = structure.list.Find(entry => entry.id == option.id) ?? selectedData;
        valueText.text = selectedData?.name ?? "";
        onSelected?.Invoke(structure, selectedData);
    }, structure.list.ConvertAll(entry => new DropdownData(entry.id ?? "", entry.name ?? "", false, Align.Center)));
}

/// <summary>Room for one picture, or for several.</summary>
public sealed class SnapCampaignUploadPreviewImages : SnapFormField
{
    public SceneObject singleGroup = null!, multipleGroup = null!;
    public SnapCampaignUploadPreviewImage image = null!;
    public List<SnapCampaignUploadPreviewImage> images = [];
    public Text titleText = null!, descriptionText = null!;
    Action<mSnapCampaignDetailStructure, List<Picture?>>? onUpdatedImages;

    /// <summary>
    /// 0 and 1 mean the single slot, 2 and more the group of slots.
    /// </summary>
    bool IsSingle => structure.multiple < 2;
    List<SnapCampaignUploadPreviewImage> Slots => IsSingle ? [image] : images;

    public void Show(
        int index,
        mSnapCampaignDetailStructure structure,
        mSnapCampaignDetail data,
        Action<mSnapCampaignDetailStructure, List<Picture?>> onUpdatedImages)
    {
        Place(index, structure);
        this.onUpdatedImages = onUpdatedImages;
        singleGroup.SetActive(IsSingle);
        multipleGroup.SetActive(!IsSingle);
        // Slots start empty and report nothing until a picture is put in or deleted, so an
        // untouched field stays out of dict.
        foreach (var slot in Slots) slot.Show(data, OnUpdatedImages);
        titleText.Say(structure.title.GetValue());
        descriptionText.Say(structure.description?.GetValue());
    }

    /// <summary>
    /// Reads the slots anew and hands over the whole list, with null for an empty slot; it replaces
    /// the former list in dict, and Take drops the nulls.
    /// </summary>
    public void OnUpdatedImages() => onUpdatedImages?.Invoke(structure, Slots.ConvertAll(slot => slot.texture));
}

public sealed class SnapCampaignUploadPreviewImage : Behaviour
{
    public CustomRawImage image = null!;
    public SceneObject addButton = null!, imageGroup = null!;
    mSnapCampaignDetail data = null!;
    Action? onUpdatedImage;

    public Picture? texture { get; private set; }

    /// <summary>
    /// Slots are used again for other missions, so the picture from before is cleared.
    /// </summary>
    public void Show(mSnapCampaignDetail data, Action onUpdatedImage)
    {
        (this.data, this.onUpdatedImage, texture) = (data, onUpdatedImage, null);
        owner.SetActive(true);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        addButton.SetActive(texture is null);
        imageGroup.SetActive(texture is not null);
        image.texture = texture;
    }

    /// <summary>
    /// A single picture is wrapped in a list, so both ways end in AfterTakePhotos.
    /// </summary>
    public void OnPressAdd()
        => Common.ShowPickImagePopup(this, taken => AfterTakePhotos([taken]), 1000, 1000,
            data.cameraEnabled, data.galleryEnabled, data.multipleEnabled, AfterTakePhotos);
    /// <summary>
    /// A slot keeps the first picture of several; an empty list clears it, just as a delete does.
    /// </summary>
    public void AfterTakePhotos(List<Picture> textures) => Put(textures.FirstOrDefault());
    public void OnPressDelete() => Put(null);

    void Put(Picture? picture)
    {
        // Set before the callback, which reads texture back from the slots; the other way round
        // the form would keep the old picture.
        texture = picture;
        onUpdatedImage?.Invoke();
        UpdateLayout();
    }
}
