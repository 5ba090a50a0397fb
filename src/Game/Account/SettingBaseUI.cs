/*
 * Keeps the controls for frame rate, shake, graphics and sound in step with the stored settings.
 * Show gives each control its stored value and a handler; the handler stores a new value, reports
 * it to analytics and, where needed, applies it to the running game. Show and Hide also pause and
 * resume the game logic, and both go by isOpen so that pauses and resumes stay paired.
 */
namespace Streetlore;

/// <summary>The settings that the main screen and the adventure share. Play waits while they are open.</summary>
public abstract class SettingBaseUI<T> : BaseUI<T> where T : SettingBaseUI<T>
{
    const float StandStill = 0.3f;

    public CustomSwitchButton fpsSwitchButton = null!, shakeSwitchButton = null!;
    public CustomMultipleSwitchButton graphicSwitchButton = null!;
    public CustomSliderBar bgmSliderBar = null!, sfxSliderBar = null!;

    public override void Show(float sec)
    {
        // Must be read before base.Show, since afterwards it would not tell whether the screen had
        // been open already.
        var wasOpen = isOpen;
        base.Show(sec);
        fpsSwitchButton.Show(StorageService.GetFpsSetting() == 60, OnFpsValueChanged);
        shakeSwitchButton.Show(StorageService.GetShakeSetting(), OnShakeValueChanged);
        graphicSwitchButton.Show(StorageService.GetGraphicSetting(), OnGraphicValueChanged);
        bgmSliderBar.Show(StorageService.GetBgmSetting(), OnBgmValueChanged);
        sfxSliderBar.Show(StorageService.GetSfxSetting(), OnSfxValueChanged);
        if (!wasOpen) VogECS_Core.CallToPauseGameLogic();               // one pause, for the one that goes with its closing
    }

    /// <summary>
    /// The switch knows two rates: on is 60 and off is 30. A stored rate other than 60 is therefore
    /// shown as off.
    /// </summary>
    public void OnFpsValueChanged(bool value)
    {
        var fps = value ? 60 : 30;
        StorageService.SetFpsSetting(fps);
        Host.Current.frameRate = fps;
        AnalyticsService.SettingFps(fps);
    }

    public void OnShakeValueChanged(bool value)
    {
        StorageService.SetShakeSetting(value);
        AnalyticsService.SettingShake(value);
    }

    public void OnGraphicValueChanged(int level)
    {
        StorageService.SetGraphicSetting(level);
        AnalyticsService.SettingGraphic(level);
        RenderGraphicControl.UpdateGraphicQuality(level);
    }

    /// <summary>What stands still for a moment counts.</summary>
    public void OnBgmValueChanged(float value) => owner.GetOrAdd<UiObject>().Delay("bgm", StandStill, () =>
    {
        StorageService.SetBgmSetting(value);
        AnalyticsService.SettingBgm(value);
        SoundManager.OnChangeBgmVolume(value);
    });

    /// <summary>
    /// Its key differs from "bgm", so that the waits of the two sliders stay apart.
    /// </summary>
    public void OnSfxValueChanged(float value) => owner.GetOrAdd<UiObject>().Delay("sfx", StandStill, () =>
    {
        StorageService.SetSfxSetting(value);
        AnalyticsService.SettingSfx(value);
        SoundManager.OnChangeSfxVolume(value);
    });

    /// <summary>Whoever closes it, play goes on.</summary>
    public override void Hide(float sec)
    {
        // Asked before base.Hide, while isOpen still tells whether there is a pause to end.
        if (isOpen) VogECS_Core.ResumeFromPauseGame();
        base.Hide(sec);
    }
}
