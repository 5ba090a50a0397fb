using System.Numerics;

namespace Streetlore;

// Cheering: every press counts at once, and hearts carry the points up to the number that shows them.
partial class NewSuperFansHomeUI
{
    const int EffectMilliseconds = 3000, CollideMilliseconds = 2000;
    const float SecondsBetweenWaves = 3;

    public Text pointText = null!, remainLikeText = null!, remainLikeText2 = null!, nextTargetPointText = null!;
    public SceneObject likeButton = null!, noLikeButton = null!, claimPointRewardButton = null!, nextTargetGroup = null!;
    public SceneObject? likeArrow;
    public Image nextTargetProgressBar = null!;
    public SceneObject likeButtonParticle = null!, iconHeartParticle = null!, trailParticle = null!, collideParticle = null!;
    public UiObject pointUiObject = null!;
    /// <summary>Stands below the sign that no cheers are left.</summary>
    public string noLikePicture = "";

    readonly NewSuperFansHomeUIAddPointsHelper addPointsHelper = new();
    Tween? _progress;
    /// <summary>The number on show. It belongs to the star on the stage, whose hearts count it up.</summary>
    int _shownPoints;
    float _wavesAgain;

    static int LikesLeft => Model.likeIconActionLimit?.GetFreeDrawCount() ?? 0;

    void UpdateRemainLikeText()
    {
        var text = "NewSuperFansUI__support_button_remain".Tr().ReplaceAll("{{count}}", $"{Math.Max(0, LikesLeft)}");
        remainLikeText.text = remainLikeText2.text = text;
    }

    /// <summary>Those at hand may be of yesterday.</summary>
    void GetLikes() => Model.RefreshLikes(() =>
    {
        if (!this.IsAlive()) return;
        UpdateRemainLikeText();
        UpdatePointText(false, false);
    });

    /// <param name="updateText">Else the number waits for the hearts that are on their way.</param>
    /// <param name="updateData">The server has given another record.</param>
    public void UpdatePointText(bool updateText, bool updateData)
    {
        if (updateData) selectedPlayerSuperFans = Model.GetPlayerSuperFansByID(selectedPlayerSuperFans?.fanID) ?? selectedPlayerSuperFans;
        if (selectedPlayerSuperFans is not { } fans) return;
        if (updateText) ShowPoints(fans.points);
        var canClaim = fans.GetMaxCanRedeemRewardStage() != -1;
        claimPointRewardButton.SetActive(canClaim);
        likeButton.SetActive(!canClaim && LikesLeft > 0);
        likeArrow?.SetActive(!canClaim && LikesLeft > 0);
        noLikeButton.SetActive(!canClaim && LikesLeft <= 0);
        UpdateTargetGroup();
    }

    void ShowPoints(int points)
    {
        _shownPoints = points;
        pointText.text = Write(points);
    }

    void UpdateTargetGroup()
    {
        var (next, start) = (selectedPlayerSuperFans?.GetNextRewardStage(), selectedPlayerSuperFans?.GetCurrentRewardStage()?.points ?? 0);
        nextTargetGroup.SetActive(next is not null);
        if (next is null) return;
        nextTargetPointText.text = "NewSuperFansHomeUI__next_target_points".Tr().ReplaceAll("{{points}}", Write(next.points));
        _progress?.Kill();
        var done = (float)(selectedPlayerSuperFans!.points - start) / Math.Max(1, next.points - start);
        _progress = nextTargetProgressBar.FillTo(Math.Clamp(done, 0, 1), 0.3f);
    }

    public void OnPressLike()
    {
        if (selectedPlayerSuperFans is not { data: { } club } fans) return;
        var stage = fans.GetMaxCanRedeemRewardStage();
        if (stage != -1) Claim(fans, stage);
        else if (LikesLeft <= 0)
        {
            GetLikes();
            NewPopupUI.Instance.Show("NewSuperFansUI__like_reach_limit".Tr(), null, noLikePicture, null, null, true);
        }
        else
        {
            addPointsHelper.AddPoints(club._id ?? "", 1);
            fans.points++;
            Model.likeIconActionLimit!.total++;
            UpdateRemainLikeText();
            UpdatePointText(false, false);
            AfterPressLike();
        }
    }

    void Claim(mPlayerSuperFans fans, int stage)
    {
        Cover.Over<List<mReward>>(next => addPointsHelper.ClaimRewards(fans.fanID ?? "", next), rewards =>
        {
            fans.lastPointsRewardStage = stage;
            if (rewards.Count > 0) Common.HandleGetRewards(rewards, null, null, false);
            if (!this.IsAlive()) return;
            UpdateRemainLikeText();
            UpdatePointText(false, false);
        });
    }

    /// <summary>After a run of presses one look at the rank is enough: the last press asks for it.</summary>
    void AfterPressLike()
    {
        var fans = selectedPlayerSuperFans!;
        var (id, fanID, points) = (fans._id, fans.fanID, fans.points);
        var burst = Copy(likeButtonParticle);
        var trail = Copy(trailParticle);
        trail.Get<ParticleAttractorAdvanced>()?.SetToPoint(fanID, points);
        if (Host.Current.time >= _wavesAgain)               // a star who is cheered waves back, and finishes each wave
        {
            _wavesAgain = Host.Current.time + SecondsBetweenWaves;
            FansSceneCore.Here?.ClickedFigure();
        }
        Common.Delay(EffectMilliseconds, () =>
        {
            burst.Destroy();
            trail.Destroy();
            if (!this.IsAlive() || selectedPlayerSuperFans?.fanID != fanID) return;
            iconHeartParticle.SetActive(false);
            iconHeartParticle.SetActive(true);
            CountUpTo(points);                              // also when no heart has found its way
            if (selectedPlayerSuperFans is { } now && now._id == id && now.points == points) GetFansPlayerRank();
        });
    }

    static SceneObject Copy(SceneObject effect)
    {
        var copy = effect.Clone();
        copy.SetActive(true);
        return copy;
    }

    /// <summary>A heart has arrived. Its star may have left the stage meanwhile.</summary>
    public void ShowCollideParticle(string? fanID, int toPoint)
    {
        if (selectedPlayerSuperFans?.fanID != fanID) return;
        var hit = Copy(collideParticle);
        Common.Delay(CollideMilliseconds, hit.Destroy);
        if (_shownPoints == toPoint) return;
        pointUiObject.DoJump(Vector3.One, new(1.25f, 1.25f, 1), 0.15f, Ease.InOutCubic);
        CountUpTo(toPoint);
    }

    void CountUpTo(int points)
    {
        if (_shownPoints >= points) return;
        ShowPoints(points);
        UpdateTargetGroup();
    }
}
