using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// The box at the end of a playground. Won, it has the stage for a moment: the eye comes close, it opens, and the
/// rewards jump out. When the time is over it goes.
/// </summary>
public class AdventureHereFinalBoxController : SingletonBehaviour<AdventureHereFinalBoxController>
{
    const float FlightSeconds = 3, Pause = 1.5f, Between = 0.2f;

    public SceneObject beforeOpenView = null!, readyOpenView = null!, afterOpenView = null!, dropPos = null!;
    public string completeSound = "";
    public float openPresentTime = 2;

    public virtual void Setup(int maxPoint) => Show(beforeOpenView);

    void Show(SceneObject? view) { foreach (var one in (SceneObject[])[beforeOpenView, readyOpenView, afterOpenView]) one.SetActive(one == view); }

    public virtual void CallBoxOpen() => StartRoutine(PresentBoxIsOpenable());
    public virtual void CallBoxDisappear() => StartRoutine(GoneBox());

    IEnumerator PresentBoxIsOpenable()
    {
        if (TouchManager.HasInstance) TouchManager.Instance.enabled = false;
        BattleUI.Instance.Hide(0.3f);
        MovieUI.Instance.Show(0.3f);
        MainSceneCore.Handle!.StartEvent();
        var eye = MainCamera.Instance.owner;
        var (parent, turn) = (eye.parent, eye.rotation);
        var (start, look) = (eye.worldPosition, eye.forward);
        eye.SetParentInPlace(null);
        if (completeSound != "") SoundManager.Play2DSound(completeSound);
        var (there, back) = (owner.worldPosition + owner.forward * 5 + new Vector3(0, 1.5f, 0), -owner.forward);
        yield return Fly(eye, start, there, look, back);
        Show(readyOpenView);
        yield return Wait.Seconds(openPresentTime);
        yield return StartRoutine(OpenBox());
        yield return Wait.Seconds(Pause);
        yield return Fly(eye, there, start, back, look);
        eye.SetParent(parent);
        (eye.position, eye.rotation) = (default, turn);
        CompletePresentBoxIsOpenable();
    }

    Tween Fly(SceneObject eye, Vector3 from, Vector3 to, Vector3 look, Vector3 lookTo) => Tween.Run(owner, 0, 1, FlightSeconds, t =>
    {
        eye.worldPosition = Vector3.Lerp(from, to, t);
        eye.worldRotation = Quaternion.Slerp(SceneObject.Towards(look), SceneObject.Towards(lookTo), t);
    }, Ease.InOutCubic);

    protected IEnumerator OpenBox()
    {
        Show(afterOpenView);
        var rewards = MainSceneCore.hereData?.playgroundRewards ?? [];
        foreach (var reward in rewards)
        {
            if (!reward.IsItem) continue;
            DropItemFactory.BurstDropItem(reward.rewardName ?? "", dropPos.worldPosition, reward.count);
            yield return Wait.Seconds(Between);
        }
        if (rewards.Count > 0) BattleRewardPopupUI.Instance.Show(rewards[0]);
    }

    public virtual void CompletePresentBoxIsOpenable()
    {
        if (cAdventureHerePlayground.HasInstance) cAdventureHerePlayground.Instance.ended = true;
        if (TouchManager.HasInstance) TouchManager.Instance.enabled = true;
        MovieUI.Instance.Hide(0.3f);
        BattleUI.Instance.Show(0.3f);
        MainSceneCore.Handle!.EndEvent();
        GameFinishedUI.Instance.Show(true);
    }

    IEnumerator GoneBox()
    {
        yield return null;
        Show(null);
        AddressAssetFactory.Order("CloudFX", owner.worldPosition + Vector3.UnitY);
        GameFinishedUI.Instance.Show(false);
    }
}
