/*
 * Fills the onboarding pages and their dots from the view model's list, and goes home once the
 * base class has handled the end.
 */
namespace Streetlore;

/// <summary>What the game is about, in a few pages.</summary>
public sealed class OnboardingUI : OnboardingPages<OnboardingUI>
{
    public void Show()
    {
        Show(0.3f);
        onboardings = ViewModel.Instance.GetOnboarding();
        WidgetList.Show(items, onboardings, (item, page) => item.Show(page.imageAddress.GetValue()));
        WidgetList.Show(dots, onboardings, (_, _) => { });
        // The last page words the start button; `[^1]` would throw on an empty list.
        if (onboardings.Count > 0) startButtonText.text = Words(onboardings[^1].startButtonText) ?? "";
        UpdateDot();
    }

    protected override string? Words(mLocaleText text) => text.GetValue();

    public override void OnPressEnd()
    {
        base.OnPressEnd();
        Common.GoHome();
    }
}
