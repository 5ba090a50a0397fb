/*
 * Leads from a finished stage to the way out of the adventure. BattleCompleteUI sends the report
 * and celebrates; once the reply is in and the least time has passed, Common.HandleBattleResult
 * sorts the rewards and opens NewBattleResultUI, with StatUpUI beside it if skills have grown. New
 * rewards are then presented one by one. The next button goes to AdTitleUI when there is a
 * sponsor, otherwise to BattleResultSuggestionUI, which leaves at once. A report that fails takes
 * that same exit directly.
 */
namespace Streetlore;

// What the player has won, shown where it belongs.
partial class Common
{
    /// <summary>Skills first, then what was won: memories of recipes and coupons lie with the rewards of the stage.</summary>
    public static void HandleBattleResult(mEndGameResult result)
    {
        if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
        List<mReward> recipes = [], coupons = [];
        // Returns the plain items and, on the way, puts coupons and recipes into the two shared
        // lists. A reward that is neither coupon nor item is left out.
        List<mReward> Sort(List<mReward> rewards)
        {
            var items = new List<mReward>();
            foreach (var reward in rewards)
                if (reward.IsCoupon) coupons.Add(reward);
                else if (reward.IsItem) (reward.itemData?.type == Item.Type.Recipe ? recipes : items).Add(reward);
            return items;
        }
        // Sorted before the stage rewards, so recipes and coupons of the first clear stand first
        // in the shared lists.
        var first = Sort(result.rewards.firstClearRewards);
        var stage = Sort(result.rewards.stageRewards);
        NewBattleResultUI.Instance.Show(result, first, stage, recipes, coupons, cAdventureScene.Here?.score ?? 0);
    }
}

/// <summary>It is done! While the report is on its way, one may be glad.</summary>
public sealed class BattleCompleteUI : BaseUI<BattleCompleteUI>
{
    /// <summary>
    /// Milliseconds the celebration lasts at least, even when the reply comes sooner.
    /// </summary>
    const int LeastTime = 2000;
    public string successAudioClip = "Audio/Success";
    public SceneObject waiting = null!;
    /// <summary>
    /// The reply and the end of the celebration come in either order, and each calls Next. The last
    /// flag is never taken back, so the results open once.
    /// </summary>
    bool apiReturned, animationEnded, _handedOver;
    mEndGameResult result = null!;

    /// <summary>The report leaves at once, so what was won is safe while somebody still tells how the story ends.</summary>
    public void Show(PlayerActionReport actionReport, SceneTutorialInformation tutorInfo)
    {
        if (StageEnding.isTelling) StartRoutine(CelebrateOnceAllIsTold());
        else Celebrate();
        var (scene, place) = (cAdventureScene.Instance, mAdventureData.CurrentAdventureData?.pointID);
        // When the report fails there is no result to show, so the player is led straight out.
        Action onError = BattleResultSuggestionUI.OnPressNext;
        ViewModel.Instance.PoiEndGame(actionReport, Answered, scene.score, scene.stepData, tutorInfo, place, onError);
    }

    void Answered(mEndGameResult reply)
    {
        result = reply;
        apiReturned = true;
        Next();
    }

    /// <summary>Asks again and again instead of waiting for a call: whatever becomes of the film, the results come.</summary>
    System.Collections.IEnumerator CelebrateOnceAllIsTold()
    {
        while (StageEnding.isTelling) yield return null;
        Celebrate();
    }

    void Celebrate()
    {
        base.Show(0.3f);
        VogOverlayUI.Here?.Hide(0);      // lessons are over
        SoundManager.StopBgm(true);
        SoundManager.Play2DSound(successAudioClip);
        Common.Delay(LeastTime, () =>
        {
            animationEnded = true;
            // The delay can end after this screen is gone, so its parts are touched only while it
            // lives; the handover below takes place either way. The waiting sign appears only if
            // the reply is still missing.
            if (this.IsAlive()) waiting.SetActive(!apiReturned);
            Next();
        });
    }

    public void Next()
    {
        // Called once too early by whichever comes first, and let through when the other has come
        // as well.
        if (!apiReturned || !animationEnded || _handedOver) return;
        _handedOver = true;
        if (this.IsAlive()) waiting.SetActive(false);
        Common.HandleBattleResult(result);
    }
}

/// <summary>The stage, its score, and three rows of what was won.</summary>
public sealed class NewBattleResultUI : BaseUI<NewBattleResultUI>
{
    public Text stageNameText = null!, scoreText = null!, scoreWorthText = null!, nextButtonText = null!;
    public SceneObject scoreGroup = null!, nothingHere = null!;
    public SceneObject firstClearRewardGroup = null!, endGameRewardGroup = null!, stageRewardGroup = null!;
    public List<NewItemSlot> firstClearRewardItemSlots = [], endGameRewardItemSlots = [], stageRewardItemSlots = [];

    readonly Queue<mReward> newRewards = [];
    mEndGameResult result = null!;

    public void Show(
        mEndGameResult result, List<mReward> firstClearRewards, List<mReward> stageRewards, List<mReward> recipeRewards,
        List<mReward> coupons, int score)
    {
        base.Show(0.3f);
        this.result = result;
        var first = Common.CombineSameRewards(firstClearRewards);
        // Recipes and coupons join the stage rewards here, also those from the first clear,
        // because HandleBattleResult has already taken them out of that list.
        var end = Common.CombineSameRewards([.. stageRewards, .. recipeRewards, .. coupons]);
        var found = Common.CombineSameRewards(result.inGameItems);
        newRewards.Clear();
        // Combined once more across the three rows, so something that lies in two of them is
        // announced once.
        foreach (var reward in Common.CombineSameRewards([.. first, .. end, .. found])) if (reward.isNew) newRewards.Enqueue(reward);
        var adventure = mAdventureData.CurrentAdventureData;
        // An adventure that is missing or has an empty name gets the default title.
        stageNameText.text = adventure?.displayName.GetValue() is { Length: > 0 } name ? name : "NewBattleResultUI__default_title".Tr();
        scoreGroup.SetActive(adventure?.objectives?.showScore == true);
        scoreText.text = $"{score}";
        scoreWorthText.owner.SetActive(scoreGroup.active && !PlayerStageStepHandler.IsStepDone);           // else it would promise what a visit doesn't pay
        scoreWorthText.text = WorthOf(score, result);
        Row(firstClearRewardGroup, firstClearRewardItemSlots, first);
        // The group names don't match the lists one to one: the end game row takes stage rewards,
        // recipes and coupons, and the stage row below takes what was found during play.
        Row(endGameRewardGroup, endGameRewardItemSlots, end);
        Row(stageRewardGroup, stageRewardItemSlots, found);
        nothingHere.SetActive(first.Count + end.Count + found.Count == 0);
        nextButtonText.text = (HasSponsor ? "NewBattleResultUI__continue" : "NewBattleResultUI__end").Tr();
        ShowNewRewardPopuop();
    }

    /// <summary>Whether it paid the bonus, or how much does; else how it stands beside the player's best.</summary>
    static string WorthOf(int score, mEndGameResult result)
    {
        // The bonus is open while the earlier best lies below it. With a bonus at 100 and a best
        // of 80, a score of 120 has won it and 90 is told to reach 100. With a best of 110 it is
        // closed: 130 is a new best, and 105 is shown the 110. A bonus of 0 is never open.
        var (bonus, best) = (result.bonusScoreReq, result.bestBefore);
        var isOpen = bonus > 0 && best < bonus;
        if (score >= bonus && isOpen) return "NewBattleResultUI__bonus_won".Tr();
        if (isOpen) return "NewBattleResultUI__bonus_at".Tr().Replace("{{score}}", $"{bonus}");
        if (score > best) return "NewBattleResultUI__new_best".Tr();
        return "NewBattleResultUI__best".Tr().Replace("{{score}}", $"{best}");
    }

    bool HasSponsor => result.retailStageAd is not null;

    static void Row(SceneObject group, List<NewItemSlot> slots, List<mReward> rewards)
    {
        group.SetActive(rewards.Count > 0);
        // An empty row is only hidden; its slots keep what they had.
        if (rewards.Count > 0) WidgetList.Show(slots, rewards, (slot, reward) => slot.Show(reward));
    }

    /// <summary>
    /// Passes itself on as the callback, so each reward that has been seen brings up the next until
    /// the queue is empty. Then the popup is hidden, but only if there is one, so none is created
    /// just to be hidden.
    /// </summary>
    public void ShowNewRewardPopuop()
    {
        if (newRewards.TryDequeue(out var reward)) GetNewItemUI.Instance.ShowNewReward(reward, ShowNewRewardPopuop);
        else if (GetNewItemUI.HasInstance) GetNewItemUI.Instance.Hide(0.3f);
    }

    public void OnPressNext()
    {
        // A sponsor's title takes the place of this screen. Without a sponsor this screen isn't
        // hidden, as the suggestion screen leaves the adventure right away.
        if (HasSponsor)
        {
            AdTitleUI.Instance.Show(result);
            Hide(0.3f);
        }
        else BattleResultSuggestionUI.Instance.Show(result);
    }
}

/// <summary>Leads out of the adventure.</summary>
public sealed class BattleResultSuggestionUI : BaseUI<BattleResultSuggestionUI>
{
    public void Show(mEndGameResult result)
    {
        base.Show(0.3f);
        OnPressNext();
    }

    /// <summary>
    /// Static, so that a failed report can use it without opening this screen. While the game core
    /// exists it is told that the game has ended; without it the map is loaded directly.
    /// </summary>
    public static void OnPressNext()
    {
        if (VogECS_Core.HasInstance) VogECS_Core.OnEndGameCallBack();
        else QimSceneTransitHandler.Instance.LoadIntoMapScene();
    }
}

/// <summary>Skills that have grown.</summary>
public sealed class StatUpUI : BaseUI<StatUpUI>
{
    public List<StatUpItem> items = [];

    public void Show(List<mSkillUp> skills)
    {
        base.Show(0.3f);
        WidgetList.Show(items, skills, (item, skill) => item.Show(skill));
        SoundManager.Play2DSound("Audio/LevelUp");
        StartRoutine(HideLater());
    }

    System.Collections.IEnumerator HideLater()
    {
        yield return Wait.Seconds(3.5f);
        Hide(0.3f);
    }
}

public sealed class StatUpItem : Behaviour
{
    public Text nameText = null!, valueText = null!;

    public void Show(mSkillUp skillUp)
    {
        owner.SetActive(true);
        nameText.text = skillUp.data?.displayName.GetValue() ?? "";
        // A level of 12 with a gain of 2 reads "12(+2)". The level is asked from the ViewModel at
        // this moment, not taken from the result.
        valueText.text = $"{ViewModel.Instance.GetPlayerSkillLevelByName(skillUp.skillName ?? "")}(+{skillUp.skillUp})";
    }
}
