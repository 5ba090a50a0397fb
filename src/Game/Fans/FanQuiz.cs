/*
 * Runs the fan quiz from the button on the home page to the reward. The button shows one of three
 * looks, chosen from the quiz response, and checks once a second whether the current quiz has
 * ended. A press opens QAndAUI, which builds one answer button per choice and picks a normal,
 * answered or result layout. Answers and redeeming go through ViewModel under a Cover, and
 * afterwards the home screen is told to update. Button and popup work on the same mFansQuiz
 * object, so the answerID written by the popup is what the button reads next.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>Leads to the question of the day: how long it is open, whether it is answered, and when there is something to fetch.</summary>
public sealed class NewSuperFansHomeQuestionButton : Behaviour
{
    public SceneObject redDot = null!, tickObject = null!;
    public Text dayText = null!;

    mFansQuizResponse data = null!;
    UpdateEveryMs? updateEveryMs;

    public void Show(mFansQuizResponse data)
    {
        this.data = data;
        owner.SetActive(true);
        // A quiz with a reward to fetch comes before the current one, and needs no timer.
        if (data.unredeemedQuiz is not null)
        {
            ShowWaitingForRedeemUI();
            return;
        }
        ShowCurrent();
        // The timer is added once and kept over later calls; Tick reads the data field, so it
        // follows whatever was shown last.
        if (updateEveryMs is not null) return;
        updateEveryMs = owner.Add<UpdateEveryMs>();
        updateEveryMs.Setup(1000, Tick);
    }

    void Look(bool isWaiting, bool isAnswered)
    {
        redDot.SetActive(isWaiting);
        tickObject.SetActive(isAnswered);
        dayText.owner.parent!.SetActive(!isWaiting);
        // Comes last because UpdateDayText writes only while the day text is active, which the
        // line above may just have changed.
        UpdateDayText();
    }

    public void ShowWaitingForRedeemUI() => Look(isWaiting: true, isAnswered: false);
    public void ShowAnsweredUI() => Look(isWaiting: false, isAnswered: true);
    public void ShowNormalUI() => Look(isWaiting: false, isAnswered: false);

    void ShowCurrent()
    {
        if (data.currentQuiz?.answerID > 0) ShowAnsweredUI();
        else ShowNormalUI();
    }

    void Tick()
    {
        // The timer may have been started by an earlier Show, so a response that now holds a
        // reward must be passed over here.
        if (data.unredeemedQuiz is not null || data.currentQuiz is not { } quiz) return;
        if (!quiz.IsEnded) UpdateDayText();
        else if (quiz.answerID > 0) ShowAnsweredUI();
        else
        {
            // The time ran out without an answer: the button goes away and the home screen asks
            // for the quizzes anew.
            owner.SetActive(false);
            NewSuperFansHomeUI.Instance.GetFansPlayerQuizzes();
        }
    }

    void UpdateDayText()
    {
        if (data.currentQuiz is { } quiz && dayText.owner.isActive) dayText.text = Common.GetExpiryDateDayString(quiz.endDate, "", 1);
    }

    public void OnPress() { if ((data.unredeemedQuiz ?? data.currentQuiz) is { } quiz) QAndAUI.Instance.Show(quiz); }
}

/// <summary>One question: to answer, to wait for, or with what became of it.</summary>
public sealed class QAndAUI : BasePopupUI<QAndAUI>
{
    public Text questionText = null!, rewardText = null!, dateText = null!, resultTitleText = null!, getRewardButtonText = null!;
    public List<QAndAAnswerButton> buttons = [];
    public SceneObject getRewardGroup = null!, rewardGroup = null!, closeButton = null!;
    public Image popupBgImage = null!;

    mFansQuiz data = null!;

    public void Show(mFansQuiz data)
    {
        this.data = data;
        Show(0.3f);
        questionText.text = data.question ?? "";
        // Choices are numbered from 1, and each number is also the key of its text in answers. The
        // clamp keeps a negative count from throwing in Range and a large one within the letters:
        // 4 gives 1 to 4, and 15 gives 1 to 11.
        var choices = Enumerable.Range(1, Math.Clamp(data.choices, 0, QAndAAnswerButton.Letters.Length)).ToList();
        WidgetList.Show(buttons, choices, (button, no) => button.Show(no, data.answers.Get<string?>($"{no}") ?? "", OnPressAnswer));
        rewardText.text = string.Join("\n", (data.rewards ?? []).Select(reward => reward.GetDisplayNameWithCount()));
        dateText.text = "QAndAUI__reward_text2".Tr().ReplaceAll("{{date}}", data.endDate.ToDateString());
        // The result needs a quiz that is both ended and processed. One that has ended but is not
        // yet processed, with answer 2 given, still gets the answered layout.
        if (data.IsEnded && data.processed) ChangeToResultLayout();
        else if (data.answerID <= 0) ChangeToNormalLayout();
        else ChangeToAnsweredLayout(data.answerID);
        // The popup can be closed before the delayed call runs, hence the check.
        Common.Delay(1, () => { if (this.IsAlive()) RefreshContentFitters(); });
    }

    /// <summary>
    /// Passes over inactive buttons, which may be left from a quiz with more choices.
    /// </summary>
    IEnumerable<QAndAAnswerButton> Answers => buttons.Where(button => button.owner.isActive);

    void Lay(bool isResult)
    {
        resultTitleText.owner.SetActive(isResult);
        getRewardGroup.SetActive(isResult);
        closeButton.SetActive(!isResult);
        rewardGroup.SetActive(!isResult);
        popupBgImage.owner.SetActive(!isResult);
        questionText.color = isResult ? SKColors.White : SKColors.Black;
    }

    public void ChangeToNormalLayout()
    {
        foreach (var button in Answers)
        {
            button.ShowNormalLayout();
            button.ShowAnswer(false, false, false);
        }
        Lay(isResult: false);
    }

    public void ChangeToAnsweredLayout(int answeredNo)
    {
        foreach (var button in Answers)
        {
            button.ShowAnsweredLayout(button.no == answeredNo, false);
            button.ShowAnswer(false, false, false);
        }
        Lay(isResult: false);
    }

    public void ChangeToResultLayout()
    {
        // Goes through text so that the id may be stored as a number or a string; a missing or
        // unreadable one becomes 0, which is no button's number.
        var correct = int.TryParse(data.answers.Get<object?>("correctID")?.ToString(), out var known) ? known : 0;
        var isRight = data.answerID == correct;
        foreach (var button in Answers)
        {
            var isMine = button.no == data.answerID;
            button.ShowAnsweredLayout(isMine, true);
            // With answer 2 and correct answer 3, button 2 gets the cross, button 3 the pale tick
            // and the others nothing. If 3 was chosen, it gets the full tick and no other button a
            // mark.
            button.ShowAnswer(isMine, isMine ? isRight : button.no == correct, isMine && !isRight);
        }
        Lay(isResult: true);
        resultTitleText.text = (isRight ? "QAndAUI__right" : "QAndAUI__wrong").Tr();
        getRewardButtonText.text = (isRight ? "QAndAUI__get_reward" : "Generic__confirm").Tr();
    }

    public void OnPressClose() => Hide(0.3f);

    void OnPressAnswer(int no)
    {
        // The choice is shown before the server agrees, and this also disables the answer buttons,
        // so a second answer cannot be pressed meanwhile. Refused puts the normal layout back.
        ChangeToAnsweredLayout(no);
        // Held apart from the field, which another Show could replace before the answer arrives.
        var quiz = data;
        Cover.Over(next => ViewModel.Instance.AnswerFansQuiz(quiz.fanID ?? "", quiz._id ?? "", no, next, Refused), () =>
        {
            var when = "QAndAUI__answered_popup_des".Tr().ReplaceAll("{{date}}", quiz.endDate.ToDateString());
            NewPopupUI.Instance.Show("QAndAUI__answered_popup_title".Tr(), when, "QAndAUI__answered_popup_button".Tr(), () =>
            {
                NewPopupUI.Instance.Hide(0.3f);
                if (this.IsAlive()) Hide(0.3f);
                // Set before the home button is updated, since that button chooses its look by
                // answerID.
                quiz.answerID = no;
                NewSuperFansHomeUI.Here?.UpdateQuestionButton();
            }, false);
        });

        void Refused() { if (this.IsAlive()) ChangeToNormalLayout(); }
    }

    public void OnPressRedeem()
    {
        Cover.Over<List<mReward>>(next => ViewModel.Instance.RedeemFansQuiz(data.fanID ?? "", data._id ?? "", next), rewards =>
        {
            // Only the hiding depends on the popup still being there; rewards are handled and the
            // home screen updated either way.
            if (this.IsAlive()) Hide(0.3f);
            if (rewards.Count > 0) Common.HandleGetRewards(rewards, null, null, false);
            NewSuperFansHomeUI.Here?.UpdateFansUI();
        });
    }
}

public sealed class QAndAAnswerButton : Behaviour
{
    public const string Letters = "ABCDEFGHIJK";

    public Button button = null!;
    public Text noText = null!, answerText = null!;
    /// <summary>Grounds of the others, and of the one that was chosen.</summary>
    public SceneObject answeredBg0 = null!, answeredBg1 = null!;
    public SceneObject answeredObject = null!, endedBorder = null!, tickObject = null!, crossObject = null!;
    /// <summary>For answers that somebody else would have chosen.</summary>
    public SceneObject tickGradientObject = null!, crossGradientObject = null!;
    Action<int>? onPress;

    public int no { get; private set; }

    public void Show(int no, string answer, Action<int> onPress)
    {
        (this.no, this.onPress) = (no, onPress);
        owner.SetActive(true);
        noText.text = GetNoText();
        answerText.text = answer;
    }

    /// <summary>
    /// Number 1 is "A" and 11 is "K"; any number outside that range throws, which the clamp in
    /// QAndAUI.Show prevents.
    /// </summary>
    string GetNoText() => Letters[no - 1].ToString();
    public void OnPress() => onPress?.Invoke(no);

    public void ShowNormalLayout() => Lay(false, false, canPress: true);
    public void ShowAnsweredLayout(bool isSelectedAnswer, bool isEnded) => Lay(isSelectedAnswer, isEnded, canPress: false);

    void Lay(bool isSelected, bool isEnded, bool canPress)
    {
        noText.color = answerText.color = isSelected ? SKColors.White : SKColors.Black;
        // This ground is for answers passed over once pressing is no longer possible; the chosen
        // one gets the other ground.
        answeredBg0.SetActive(!canPress && !isSelected);
        answeredBg1.SetActive(isSelected);
        answeredObject.SetActive(isSelected);
        endedBorder.SetActive(isEnded);
        button.enabled = canPress;
    }

    /// <summary>
    /// Call it after one of the layout methods: it switches answeredObject off, which Lay may have
    /// switched on.
    /// </summary>
    public void ShowAnswer(bool isMyAnswer, bool isCorrect, bool isWrong)
    {
        tickObject.SetActive(isMyAnswer && isCorrect);
        crossObject.SetActive(isMyAnswer && isWrong);
        tickGradientObject.SetActive(isCorrect && !isMyAnswer);
        crossGradientObject.SetActive(isWrong && !isMyAnswer);
        answeredObject.SetActive(false);
    }
}
