/*
 * Types out a character's pages letter by letter while the game logic is paused. Show starts
 * Begin, which waits out the lead-in and calls NextPage; that starts Play for each page, and a
 * press either completes the page being typed or asks for the next. After the last page
 * OnEndSpeech resumes the game and runs the callbacks, at once or when the screen has hidden. The
 * playing flag is set from Show until OnEndSpeech, so each pause gets one resume.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Somebody talks, letter by letter, and everything else waits.</summary>
public sealed class NpcDialogUI : BaseUI<NpcDialogUI>
{
    const float LeadIn = 0.8f;
    public Text nameText = null!, contentText = null!;
    public CustomRawImage npcImage = null!;
    public SceneObject nameBg = null!;

    List<mLocaleText> contents = [];
    int index, textIndex;
    Routine? typingRoutine;
    bool showing, playing, _hideAfterSpeech;
    Action? _callBack;

    public void Show(string? name, List<mLocaleText> contents, Action? callBack, bool hideAfterSpeech)
        => Show(name, null, contents, callBack, hideAfterSpeech);

    public void Show(string? name, string? imageAddress, List<mLocaleText> contents, Action? callBack, bool hideAfterSpeech)
    {
        if (isHiding) OnEndSpeech();                        // who is on the way out has said everything
        base.Show(0.3f);
        // Set before the check below, so a call that joins a running speech also decides whether
        // the screen hides after it.
        _hideAfterSpeech = hideAfterSpeech;
        if (playing)                                        // who speaks goes on; the other is told when it is over
        {
            _callBack += callBack;
            return;
        }
        playing = true;
        VogECS_Core.CallToPauseGameLogic();
        (this.contents, index, _callBack) = (contents, -1, callBack);
        showing = false;
        contentText.text = "";
        nameBg.SetActive(name.NotEmpty());
        nameText.text = name ?? "";
        npcImage.owner.SetActive(imageAddress.NotEmpty());
        if (imageAddress.NotEmpty()) npcImage.SetAddressImage(imageAddress);
        typingRoutine?.Stop();
        typingRoutine = StartRoutine(Begin());
    }

    IEnumerator Begin()
    {
        yield return Wait.Seconds(LeadIn);
        showing = true;
        NextPage();
    }

    public void NextPage()
    {
        if (++index < contents.Count)
        {
            textIndex = 0;
            typingRoutine = StartRoutine(Play());
        }
        else if (_hideAfterSpeech) Hide(0.3f);
        else OnEndSpeech();
    }

    string Page => contents[index].GetValue();

    IEnumerator Play()
    {
        contentText.text = Page;
        while (textIndex < Page.Length)
        {
            // The whole page is set first and only the visible count grows, one letter every 0.05
            // seconds: 40 letters take about two seconds.
            contentText.seen = ++textIndex;
            yield return Wait.Seconds(0.05f);
        }
        // Null tells OnPress that the page stands complete and the next press may turn it.
        typingRoutine = null;
    }

    public void OnPress()
    {
        // Presses do nothing during the lead-in and while the screen hides, as showing is false in
        // both.
        if (!showing || !playing) return;
        if (typingRoutine is null)
        {
            NextPage();
            return;
        }
        typingRoutine.Stop();
        typingRoutine = null;
        contentText.text = Page;
    }

    /// <summary>Until it has gone it keeps the touches: one more than there are lines would throw what lies at hand.</summary>
    public override void Hide(float sec)
    {
        showing = false;
        base.Hide(0.3f);
        content!.blocksTouches = isHiding;
    }

    public override void OnHided(bool forceDestroy)
    {
        OnEndSpeech();
        base.OnHided(forceDestroy);
    }

    public void OnEndSpeech()
    {
        // Show and OnHided can both arrive here for the same speech; only the first call resumes
        // and reports.
        if (!playing) return;
        playing = false;
        VogECS_Core.ResumeFromPauseGame();
        // The callback is taken out and the state cleared before it runs, so it may itself call
        // Show and begin a new speech instead of joining the one that has just ended.
        var done = _callBack;
        _callBack = null;
        done?.Invoke();
    }
}
