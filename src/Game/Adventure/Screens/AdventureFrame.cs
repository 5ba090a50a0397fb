/*
 * Runs the panels that open, interrupt and end an adventure. BattleStartUI.Show is a coroutine
 * that plays the banner and then resumes the game, so play waits for its last steps.
 * GameFinishedUI pauses the game logic when it opens, and its buttons either end the game or
 * resume it. BattleFailUI and GameFinishedUI leave through Hud.Root.EndGame, after hiding
 * themselves. BattleRewardPopupUI needs no button: a routine of its own fades it in and out again.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>The banner that opens an adventure. When it has gone, play begins.</summary>
public sealed class BattleStartUI : BaseUI<BattleStartUI>
{
    public Animator anim = null!;
    /// <summary>They come in with the clip.</summary>
    public List<Image> images = [];
    public Text titleText = null!;

    /// <summary>
    /// Takes about 3 seconds with the banner (1 + 2) and 1 second without it. Both ways meet at the
    /// resume, so a stage that hides the banner starts as well. Without adventure data the banner
    /// still comes, with an empty title.
    /// </summary>
    public IEnumerator Show()
    {
        var adventure = mAdventureData.CurrentAdventureData;
        foreach (var image in images) image.color = SKColors.White.WithAlpha(0);
        if (adventure?.data?.hideBattleUI != true)
        {
            base.Show(0.3f);
            titleText.text = adventure?.displayName.GetValue() ?? "";
            yield return Wait.Seconds(1);
            // The panel may be destroyed during a wait, so it is asked again after each one. Only
            // its own steps are skipped then; the resume below does not depend on it.
            if (this.IsAlive()) anim.Play("BattleStart");
            yield return Wait.Seconds(2);
            if (this.IsAlive()) Hide(0);
        }
        else yield return Wait.Seconds(1);
        VogECS_Core.ResumeFromPauseGame();
        Common.CheckAndShowTips($"{TipsType.stage_name}_{adventure?.name}", $"{TipsType.stage_type}_{adventure?.stageType}");
    }
}

/// <summary>It did not work out this time.</summary>
public sealed class BattleFailUI : BaseUI<BattleFailUI>
{
    public string failAudioClip = "Audio/Fail";
    public SceneObject failObject = null!, timesUpObject = null!, againButton = null!;

    public void Show(bool isTimesUp)
    {
        OverPlay.Close();
        base.Show(0.3f);
        SoundManager.StopBgm(false);
        SoundManager.Play2DSound(failAudioClip);
        // One flag drives both pictures, so exactly one of them is seen.
        failObject.SetActive(!isTimesUp);
        timesUpObject.SetActive(isTimesUp);
        againButton.SetActive(AdventureSceneCore.Handle.IsAlive() && ViewModel.Instance.canBeginAgain);
    }

    public void OnPressClose()
    {
        Hide(0.3f);
        Hud.Root?.EndGame();
    }

    public void OnPressRestart()
    {
        // The wish to begin again is set before closing, because OnPressClose ends the game at
        // once and the flag has to stand by then.
        AdventureSceneCore.Handle!.beginsAgain = true;
        OnPressClose();
    }
}

/// <summary>The settings within an adventure.</summary>
public sealed class BattleMenuUI : SettingBaseUI<BattleMenuUI>
{
    public CustomSwitchButton motionSwitchButton = null!;
    public SceneObject motionGroup = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        motionSwitchButton.Show(StorageService.GetMotionControlSetting(), OnMotionValueChanged);
        Common.CheckAndShowTips(TipsType.battle_menu);
        motionGroup.SetActive(!ViewModel.Instance.isReviewAccount);
    }

    public void OnMotionValueChanged(bool value)
    {
        StorageService.SetMotionControlSetting(value);
        AdventurePlayerCameraController.Here?.SwitchEyeMode(value);
        AnalyticsService.SettingAr(value);
    }
}

/// <summary>A street adventure is over, or may go on.</summary>
public sealed class GameFinishedUI : BaseUI<GameFinishedUI>
{
    public Text titleText = null!, contentText = null!;
    public SceneObject clearedImage = null!, failedImage = null!;

    public void Show(bool cleared)
    {
        if (cPlayer.HasInstance)
        {
            if (cPlayer.Instance.isDown) return;            // that is told already, and nobody plays on
            // Once won stays won: a call with true followed by one with false leaves hasWon true.
            cPlayer.Instance.hasWon |= cleared;
        }
        OverPlay.Close();
        base.Show(0.3f);
        titleText.text = (cleared ? "mission_clear" : "mission_fail").Tr();
        contentText.text = (cleared ? "game_finished_popup_content" : "game_failed_popup_content").Tr();
        clearedImage.SetActive(cleared);
        failedImage.SetActive(!cleared);
        // The logic rests until OnPressContinue resumes it; OnPressEndGame ends the game instead.
        VogECS_Core.CallToPauseGameLogic();
    }

    public void OnPressEndGame()
    {
        Hide(0.3f);
        Hud.Root?.EndGame();
    }

    public void OnPressContinue()
    {
        Hide(0.3f);
        VogECS_Core.ResumeFromPauseGame();
    }
}

/// <summary>One reward of the street, for a moment.</summary>
public sealed class BattleRewardPopupUI : BaseUI<BattleRewardPopupUI>
{
    public ItemSlot itemSlot = null!;
    public Text nameText = null!, typeName = null!;
    public Image typeImage = null!;

    public void Show(mPlaygroundReward reward)
    {
        // A reward whose name has no blueprint is passed over before anything is opened or
        // changed.
        if (DataCollection.GetItemBlueprint(reward.rewardName) is not { } item) return;
        base.Show(0);
        itemSlot.ShowBattleReward(item);
        nameText.text = item.displayName.GetValue();
        typeImage.picture = item.type.GetIcon();
        typeImage.owner.SetActive(typeImage.picture is not null);
        typeName.text = item.type.GetData()?.displayName.GetValue() ?? "";
        StartRoutine(Present());
    }

    /// <summary>
    /// The 3 seconds include the fade in of 0.5, so the reward is fully seen for about 2.5. The
    /// last wait is 0.1 longer than the fade out, so Hide(0) cuts nothing off.
    /// </summary>
    IEnumerator Present()
    {
        content!.alpha = 0;
        content.FadeTo(1, 0.5f);
        yield return Wait.Seconds(3);
        content.FadeTo(0, 0.5f);
        yield return Wait.Seconds(0.6f);
        Hide(0);
    }
}
