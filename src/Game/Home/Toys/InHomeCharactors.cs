/*
 * Keeps the inhabitants of the toy house and runs the page on which they are chosen. The manager
 * reads the stored list and makes a walking body for each entry; its ResetCharactor replaces
 * bodies, list and stored copy together. The page fills its lower places from the manager's list,
 * lets taps fill or empty them, and on confirmation hands the filled ones back. The manager's Init
 * has to run before the page's, or the places start out empty.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>Somebody who lives in the toy house, by the number of their button.</summary>
public sealed class InHomeCharactorData : mRecord<InHomeCharactorData> { public string _id = ""; }

/// <summary>Who a button stands for; nobody while its place is free.</summary>
public sealed class InHomeStaticCharactorObject : Behaviour { public InHomeCharactorData? homeCharactorData { get; set; } }

public sealed class InHomeCharactorObj : HomeWalker
{
    public void Init()
    {
        // The mover gets its animator before the first walk begins.
        Setup();
        TriggerMove();
    }
}

/// <summary>Those who walk about in the toy house.</summary>
public sealed class InHomeCharactorManager : Behaviour
{
    const string Stored = "HomeCharactorDataJson";
    const int Far = 10;

    public SceneObject charactorGp = null!;
    /// <summary>They all look like the first one.</summary>
    public List<Template> charactorA = [];
    public List<InHomeCharactorData> homeCharactorDatas { get; private set; } = [];

    public void Init()
    {
        Log.Note(StorageService.GetString(Stored) ?? "");
        homeCharactorDatas = Stock.Read(Stored, InHomeCharactorData.ParseAll);
        foreach (var data in homeCharactorDatas) CreateCharactor(data);
    }

    public SceneObject CreateCharactor(InHomeCharactorData hCData)
    {
        // charactorA needs at least one entry, or this index throws as soon as somebody is to be
        // made.
        var made = charactorA[0].Make(charactorGp);
        made.worldPosition = new(Chance.Range(-Far, Far), 1.5f, Chance.Range(-Far, Far));
        made.SetLayer((int)Layer.Citizen);
        made.Get<InHomeCharactorObj>()?.Init();
        return made;
    }

    /// <summary>From now on these live here, and nobody else.</summary>
    public void ResetCharactor(List<InHomeCharactorData> hCDatas)
    {
        // Runs over a copy, so that a child leaving the list while it is destroyed cannot upset
        // the loop.
        foreach (var charactor in charactorGp.children.ToList()) charactor.Destroy();
        foreach (var data in hCDatas) CreateCharactor(data);
        homeCharactorDatas = hCDatas;
        Stock.Write(Stored, hCDatas);
    }
}

/// <summary>Who moves in: those above come into the places below, and the places are what counts.</summary>
public sealed class InHomeCharactorBackpackGp : Behaviour
{
    public SceneObject createContent = null!, deleteContent = null!;
    public Button ConfirmBtn = null!;

    static InHomeCharactorManager Manager => InHomeManager.instance!.inHomeCharactorManager;

    public void Init()
    {
        foreach (var (i, child) in createContent.children.Index())
        {
            // The position is the identity: the third button gives the id "2", so reordering the
            // buttons changes whom a stored id means.
            var data = new InHomeCharactorData { _id = i.ToString(CultureInfo.InvariantCulture) };
            child.GetOrAdd<InHomeStaticCharactorObject>().homeCharactorData = data;
            child.Get<Button>()?.onClick.Set(() =>
            {
                // The first hidden place is taken; when all are shown, the tap does nothing.
                if (deleteContent.children.Find(slot => !slot.active) is { } free) EnableDeleteBtn(free, data);
            });
        }
        foreach (var (k, slot) in deleteContent.children.Index())
        {
            // With two inhabitants and four places, the last two get null and are hidden, which
            // marks them as free.
            EnableDeleteBtn(slot, Manager.homeCharactorDatas.ElementAtOrDefault(k));
            slot.Get<Button>()?.onClick.Set(() => EnableDeleteBtn(slot, null));
        }
        ConfirmBtn.onClick.Set(() => ResetCharactor(homeCharactorDatas()));
    }

    /// <summary>
    /// OfType drops the nulls, so free places leave no gap: "4", nobody, "1" gives a list of two,
    /// in the order of the places.
    /// </summary>
    public List<InHomeCharactorData> homeCharactorDatas()
        => deleteContent.children.Select(slot => slot.Get<InHomeStaticCharactorObject>()?.homeCharactorData).OfType<InHomeCharactorData>()
            .ToList();

    static void EnableDeleteBtn(SceneObject btn, InHomeCharactorData? homeCharactorData)
    {
        // Data and visibility change together, because the search for a free place looks only at
        // whether it is hidden.
        btn.GetOrAdd<InHomeStaticCharactorObject>().homeCharactorData = homeCharactorData;
        btn.SetActive(homeCharactorData is not null);
    }

    void ResetCharactor(List<InHomeCharactorData> hCDatas)
    {
        Manager.ResetCharactor(hCDatas);
        InHomeManager.instance!.inHomeGroup.UISetActive("home", true);
    }
}
