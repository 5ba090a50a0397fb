/*
 * Small behaviours that turn being switched on or off into an effect on the scene: modes, dialogs,
 * effects, cameras, animations and pictures. Most do their work in Enabled and Disabled, so a
 * timeline drives them just by switching their object. SceneMode is the base for modes that must
 * wait until the scene is ready, and OnOffNPCDialog reports its start and end through
 * iTimelineEvent so that a track can hold meanwhile. The last ones act in their first frame or
 * watch the finger every frame.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

// Things that act when they are switched on and off, mostly by timelines.

/// <summary>Enters a mode of the scene as soon as everything stands at its place, and leaves it when switched off.</summary>
public abstract class SceneMode : Behaviour
{
    protected abstract void Enter();
    protected abstract void Leave();

    protected override void Enabled() => StartRoutine(WhenReady());
    /// <summary>
    /// Leave runs at every switching off, even if the scene never became ready and Enter had no
    /// turn, so an implementation can't count on Enter having run.
    /// </summary>
    protected override void Disabled() => Leave();

    IEnumerator WhenReady()
    {
        while (!AdventureSceneCore.IsReady()) yield return null;
        Enter();
    }
}

public sealed class OnOffEffctAdventureSceneEvent : SceneMode
{
    protected override void Enter() => AdventureSceneCore.StartEvent();

    /// <summary>A scene that ends brings no screens back.</summary>
    protected override void Leave()
    {
        // While the scene lives, the whole event is ended; once its handle is gone, only the block
        // on touches is lifted.
        if (AdventureSceneCore.Handle.IsAlive()) AdventureSceneCore.EndEvent();
        else AdventureSceneCore.EndDisableTouch();
    }
}

public sealed class OnOffTouch : SceneMode
{
    protected override void Enter() => AdventureSceneCore.StartDisableTouch();
    protected override void Leave() => AdventureSceneCore.EndDisableTouch();
}

public sealed class OnOffObjects : Behaviour
{
    public List<SceneObject> Objs = [];
    public bool SetToWhenEnable, SetToWhenDisable;

    protected override void Enabled() => Set(SetToWhenEnable);
    protected override void Disabled() => Set(SetToWhenDisable);
    /// <summary>
    /// Objects may have been destroyed before this is switched, above all when a scene closes, so
    /// dead ones are passed over.
    /// </summary>
    void Set(bool on) { foreach (var thing in Objs) if (thing.IsAlive()) thing.SetActive(on); }
}

/// <summary>Somebody talks as soon as this is switched on.</summary>
public class OnOffNPCDialog : Behaviour, iTimelineEvent
{
    public bool isPauseWhenShow;
    public List<mLocaleText> Dialogues = [];
    public string DialogImage = "";
    bool _isSetup;

    public Action<iTimelineEvent>? OnEventStartCallback { get; set; }
    public Action<iTimelineEvent>? OnEventEndCallback { get; set; }
    public bool IsPauseWhenShow => isPauseWhenShow;
    protected virtual List<mLocaleText> Lines => Dialogues;

    public void Setup()
    {
        // Both a timeline track and Enabled call this, in either order; the flag lets the texts be
        // prepared once. It covers Dialogues, not what an override of Lines returns.
        if (_isSetup) return;
        _isSetup = true;
        foreach (var text in Dialogues) text.SerializeLanguageIntoDictionary();
    }

    protected override void Enabled()
    {
        Setup();
        // The start is told before the dialog opens, so a listening track can pause first. The end
        // is told from the dialog's own callback, which lets the track go on.
        OnEventStartCallback?.Invoke(this);
        NpcDialogUI.Instance.Show("", DialogImage, Lines, () => OnEventEndCallback?.Invoke(this), true);
    }
}

public sealed class OnOffOrderVFX : Behaviour
{
    public Template? VFXAddress;
    public SceneObject? Location;

    protected override void Enabled()
    {
        if (VFXAddress is null) return;
        AddressAssetFactory.Order(VFXAddress.address, (Location ?? owner).worldPosition);
        // Switches itself off again so that the next switching on orders another effect. Without
        // an address it stays on.
        owner.SetActive(false);
    }
}

public sealed class OnOffScaleTransform : Behaviour
{
    [Record]
    public sealed class TargetTransformScale
    {
        public SceneObject targetTr = null!;
        public Vector3 targetScale = Vector3.One;
    }

    public List<TargetTransformScale> targets = [];
    /// <summary>
    /// The scales stay when this is switched off; going back takes another object with the old
    /// values.
    /// </summary>
    protected override void Enabled() { foreach (var target in targets) target.targetTr.scale = target.targetScale; }
}

/// <summary>Lets the timeline's own camera see.</summary>
public sealed class OnOffTimelineCamera : Behaviour
{
    /// <summary>
    /// The switch works the other way round: the main camera goes off while this is on, and comes
    /// back when this goes off.
    /// </summary>
    protected override void Enabled() => Switch(false);
    protected override void Disabled() => Switch(true);
    static void Switch(bool on) { if (MainCamera.HasInstance) MainCamera.Instance.owner.SetActive(on); }
}

public sealed class OnOffTriggerAnimation : Behaviour
{
    public Animator? targetAnimator;
    public string triggerKey_start = "", triggerKey_end = "";
    public bool isSelfDisable;

    protected override void Enabled()
    {
        // If nothing could be triggered, the object stays on even with isSelfDisable. Otherwise
        // switching itself off leads to Disabled, and so to the end trigger.
        if (!Trigger(triggerKey_start)) return;
        if (isSelfDisable) owner.SetActive(false);
    }

    protected override void Disabled() => Trigger(triggerKey_end);

    bool Trigger(string key)
    {
        if (!targetAnimator.IsAlive() || key == "") return false;
        targetAnimator.SetTrigger(key);
        return true;
    }
}

/// <summary>Switches things while a finger lies on a part of the screen.</summary>
public sealed class ClickWithinAreaOnOffObjects : Behaviour
{
    [Record]
    public struct TargetObject
    {
        public SceneObject target;
        public bool isSetActive;
    }

    /// <summary>From and to, as parts of the screen.</summary>
    public Vector2 viewpointRangeWidth = new(0, 1), viewpointRangeHeight = new(0, 1);
    public List<TargetObject> targetObjects = [];

    protected override void FirstFrame()
    {
        foreach (var range in (Vector2[])[viewpointRangeWidth, viewpointRangeHeight])
        {
            // A bad range is only noted, not corrected. One from 0.7 to 0.2 can never contain a
            // finger, so nothing would ever switch.
            if (range.X is < 0 or > 1 || range.Y is < 0 or > 1) Complain("should be between 0 and 1");
            if (range.X > range.Y) Complain("is not valid, y should be greater than x");
        }
    }

    static void Complain(string about) => Log.Note("ClickWithinAreaOnOffObjects: viewpointRange " + about);

    static bool IsWithin(Vector2 range, float part) => part >= range.X && part <= range.Y;

    protected override void Frame()
    {
        // Only the first finger counts, and lifting it undoes nothing: the targets keep the state
        // they were given.
        if (Device.Current.fingers.touches is not [var first, ..]) return;
        // Pixels become parts of the screen: 540 on a width of 1080 gives 0.5, which is what the
        // ranges are compared with.
        var at = first.position / Device.Current.size;
        if (!IsWithin(viewpointRangeWidth, at.X) || !IsWithin(viewpointRangeHeight, at.Y)) return;
        foreach (var target in targetObjects) target.target.SetActive(target.isSetActive);
    }
}

/// <summary>A picture from the web on a part of a model.</summary>
public sealed class LoadImageToRendererIndexedMaterial : Behaviour
{
    /// <summary>The part by its place among the model's children; 0 is a model without parts.</summary>
    public int materialIndex;
    public SceneObject? renderer;
    public string imagePath = "";

    protected override void FirstFrame() { if (imagePath != "") LoadInImageWithImagePath(imagePath); }

    public void LoadInImageWithImagePath(string path)
    {
        var model = renderer ??= owner;
        // A model with three children takes 0 to 2. One without children takes just 0 and is
        // itself the part, which is why the limit is at least 1. Any other index shows nothing.
        if (materialIndex < 0 || materialIndex >= Math.Max(1, model.children.Count)) return;
        var part = model.children.Count == 0 ? model : model.children[materialIndex];
        AddressableService.ShowPicture(path, part);
    }
}

/// <summary>Puts sparks, ribbons and sprites before or behind all others. A name that nobody knows changes nothing.</summary>
public sealed class SetSortringLayer : Behaviour
{
    public string layer = "";

    protected override void FirstFrame()
    {
        // The name must match in upper and lower case too, and an object without Loose is left as
        // it is.
        if (Enum.TryParse<SortingLayer>(layer, out var found)) owner.Get<Loose>()?.sortingLayer = found;
    }
}

public sealed class StartRandomPos : Behaviour
{
    public List<Vector3> posList = [];

    protected override void FirstFrame()
    {
        if (posList.Count > 0) owner.position = Chance.Of(posList);
        // Only this behaviour goes, its work being done; the object stays where it was put.
        owner.Remove(this);
    }
}
