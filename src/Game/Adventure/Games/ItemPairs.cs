using System.Collections;

namespace Streetlore;

/// <summary>Takes two things, and tells the scene what they make together, or that they make nothing.</summary>
public sealed class Marvosel_Generator : PropPartMonoComponent
{
    /// <summary>Frames between two words, so that scenes can answer each.</summary>
    const int Rest = 16;

    /// <summary>As timelines know the thing that speaks.</summary>
    public string GeneratorName = "", failMsg = "";
    /// <summary>What an item must have, and then the kinds of which it must be one.</summary>
    public List<string> genKey = [];
    /// <summary>"tea_tin,firewood", and what it says for each.</summary>
    public List<string> pair = [], genMsg = [], genValue = [];

    List<string> itemIndex = [];
    cPropPart _propPart = null!;
    int _framesSinceWord = Rest;

    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        owner.GetOrAdd<ThrowReactor>().React += (item, _, _) => OnGetItem(item);
    }

    public override void OnUpdate(float deltaTime) => _framesSinceWord++;

    public void OnGetItem(cPickingItem item)
    {
        var attributes = item.itemData.itemAttributes;
        var isWanted = genKey is [var must, .. var kinds] && attributes.GetValueOrDefault(must) == 1 && kinds.Any(attributes.ContainsKey);
        if (!isWanted || item.Released) return;
        var name = item.itemData.pickingItemName;
        Pool.ReleaseEntity(item.Entity);
        GetItem(name);
    }

    public void GetItem(string itemName)
    {
        itemIndex.Add(itemName);
        if (itemIndex.Count == 2) Match();
    }

    public void Match()
    {
        var words = new List<string>();
        foreach (var (i, names) in pair.Index())
            if (names.Split(',') is [var a, var b] && (itemIndex is [var one, var two]) && ((one, two) == (a, b) || (one, two) == (b, a)))
                words.Add(genMsg[i]);
        if (words.Count == 0) words = [.. itemIndex.Select(name => failMsg + name)];
        StartRoutine(BroadCastMsgs(GeneratorName, words));
    }

    IEnumerator BroadCastMsg(string name, string message)
    {
        _framesSinceWord = 0;
        return PartRelay.ToNamed(name, "broadCastMsg", message);
    }

    IEnumerator BroadCastMsgs(string name, List<string> messages)
    {
        foreach (var message in messages)
        {
            while (_framesSinceWord < Rest) yield return Wait.PhysicsStep;
            StartRoutine(BroadCastMsg(name, message));
        }
        foreach (var item in itemIndex)
            PlayerActionRecord.ReportItemReactOnPropPart(_propPart.Prop.pointId, _propPart.PartKey, item, true, "");
        itemIndex = [];
    }
}

// Kept for models that still carry them: their words lead to nothing.

public sealed class Marvosel_GetItem : PropMessageReactor
{
    public string saveTimeStr = "";
    public override void OnReaction() { }
}

public sealed class Marvosel_SpawnItemController : PropMessageReactor
{
    public int itemIndex;
    public string loadTimerStr = "", PartReactionName = "", msg = "", loadTime = "";
    public int _cooldownMinute;
    public override void OnReaction() { }
}
