/*
 * Pages through what a character says: a press turns the page once a short rest has passed.
 * NpcDialog holds the pages, the index and the press lock, and after the last page asks its end
 * callback whether it may stop. NewNpcDialogUI gives one NpcDialog a screen of its own and passes
 * OnEnd as that callback, which hides the screen before it tells the opener. Show has to come
 * before any press, since it resets the index and starts the first rest.
 */
namespace Streetlore;

/// <summary>Whether somebody who has said everything may stop.</summary>
public delegate bool EndCallback();

/// <summary>A character with a picture and a name, who says one page after the other.</summary>
public sealed class NpcDialog : Behaviour
{
    /// <summary>
    /// Five commas in a row part two pages: "Hi,,,,,Bye" gives "Hi" and "Bye". A text without them
    /// is a single page.
    /// </summary>
    public static List<string> Pages(string dialog) => [.. dialog.Split(",,,,,")];
    const int FirstRest = 150, Rest = 500;
    public CustomRawImage npcImage = null!;
    public Text titleText = null!, nameText = null!, dialogText = null!;
    public SceneObject? continueTextGroup;

    List<string> dialogs = [];
    int dialogIndex;
    bool canPress, loop;
    EndCallback? endCallback;

    public void Show(string npcName, string dialog, bool loop, EndCallback? endCallback, bool fromTutorial)
        => Show(npcName, Pages(dialog), loop, endCallback, fromTutorial);

    public void Show(string npcName, List<string> dialogs, bool loop, EndCallback? endCallback, bool fromTutorial)
    {
        (this.dialogs, this.loop, this.endCallback) = (dialogs, loop, endCallback);
        dialogIndex = 0;
        canPress = false;
        var npc = DataCollection.GetNpcByName(npcName);
        var picture = fromTutorial ? npc?.wholeBodyAddress : npc?.address;
        npcImage.owner.SetActive(picture.NotEmpty());
        if (picture.NotEmpty()) npcImage.SetAddressImage(picture);
        titleText.text = npc?.title?.GetValue() ?? "";
        nameText.text = npc?.displayName?.GetValue() ?? npcName;
        dialogText.text = dialogs.FirstOrDefault() ?? "";
        // The hint to go on appears only where a press after the last page leads somewhere: to a
        // callback or back to the start.
        continueTextGroup?.SetActive(endCallback is not null || loop);
        ListenAfter(FirstRest);
    }

    void ListenAfter(int milliseconds) => Common.Delay(milliseconds, () => canPress = true);

    public void OnPress()
    {
        if (!canPress) return;
        // Locked on each press, so a quick second one can't skip a page. After the last page it
        // stays locked unless the callback returns false.
        canPress = false;
        dialogIndex++;
        // With three pages the index runs 0, 1, 2, 0, so a looping talk gets to the end callback
        // only when its list is empty.
        if (loop && dialogs.Count > 0) dialogIndex %= dialogs.Count;
        if (dialogIndex < dialogs.Count)
        {
            dialogText.text = dialogs[dialogIndex];
            ListenAfter(Rest);
        }
        else if (endCallback?.Invoke() == false) canPress = true;
    }
}

/// <summary>One character, alone on the screen.</summary>
public sealed class NewNpcDialogUI : BaseUI<NewNpcDialogUI>
{
    public NpcDialog npcDialog = null!;
    EndCallback? endCallback;

    public void Show(string npcName, string dialog, EndCallback? endCallback) => Show(npcName, NpcDialog.Pages(dialog), endCallback);

    public void Show(string npcName, List<string> dialogs, EndCallback? endCallback)
    {
        this.endCallback = endCallback;
        base.Show(0.3f);                                    // its texts exist from here on
        npcDialog.Show(npcName, dialogs, false, OnEnd, false);
    }

    public bool OnEnd()
    {
        Hide(0.3f);
        endCallback?.Invoke();
        return true;
    }
}
