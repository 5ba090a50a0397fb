/*
 * Tests the page that lists a photo campaign's missions and the form that hands one in. Missions
 * are mostly parsed from short JSON texts that name just the values at stake, then pushed into the
 * open page or form, whose buttons and texts are read after a step. The last test instead takes a
 * mission from the server, sends the form and asks the server what arrived. Pages and popups are
 * shared instances, reached through Instance and HasInstance.
 */
namespace Streetlore.Tests;

/// <summary>Photo campaigns: what a mission offers, and what its form takes.</summary>
public class PhotoCampaignRules : WithServer
{
    /// <summary>
    /// Parsed anew at each use, so a test that wants to change the campaign on show must keep its
    /// own reference.
    /// </summary>
    static mSnapCampaign Campaign => mSnapCampaign.Parse(new() { ["_id"] = "snap-photo_walk" });

    static mSnapCampaignDetail Mission(string json)
    {
        var dict = Json.ReadObject(json)!;
        (dict["displayName"], dict["description"]) = (new JsonObject { ["en"] = "Gull" }, new JsonObject());
        return mSnapCampaignDetail.Parse(dict, "snap-photo_walk");
    }

    SnapCampaignDetailUI Open(mSnapCampaign campaign, params mSnapCampaignDetail[] missions)
    {
        SnapCampaignDetailUI.Instance.Show(campaign);
        // The server's missions have to arrive before the test's own replace them; in the other
        // order the late answer could overwrite the rows under test.
        game.Until(() => SnapCampaignDetailUI.Instance.mLoopListView.itemTotalCount > 0, "the missions");
        SnapCampaignDetailUI.Instance.UpdateLayout([.. missions]);
        game.Step(0.6f);
        return SnapCampaignDetailUI.Instance;
    }

    static List<SnapCampaignDetailListItem> Rows(SnapCampaignDetailUI page)
        => [.. page.mLoopListView.content.children.Where(row => row.active).Select(row => row.Get<SnapCampaignDetailListItem>())
            .OfType<SnapCampaignDetailListItem>()];

    /// <summary>
    /// What remains is the limit less the count: 3 and 1 give "2/3". A count of 3 against a limit
    /// of 2 stops at 0, and a limit of -1 shows ∞ without a maximum. "Approved" alone does not
    /// finish a mission: with no limit it keeps the normal button.
    /// </summary>
    [Test]
    public void EveryMissionHasTheButtonOfItsState()
    {
        (string Json, string Looks)[] cases =
        [
            ("""{"personalLimit":3,"personalCount":1,"status":"new"}""", "normal 2/3"),
            ("""{"personalLimit":-1,"personalCount":9,"status":"approved"}""", "normal ∞"),
            ("""{"personalLimit":2,"personalCount":1,"status":"pending"}""", "pending 1/2"),
            ("""{"personalLimit":2,"personalCount":2,"status":"approved"}""", "finished 0/2"),
            ("""{"personalLimit":2,"personalCount":3,"status":"approved"}""", "finished 0/2"),
            ("""{"personalLimit":2,"personalCount":1,"status":"rejected"}""", "rejected 1/2"),
        ];
        var page = Open(Campaign, [.. cases.Select(one => Mission(one.Json))]);
        // The names of the active buttons are joined with a plus, so two showing at once would
        // read "normal+pending" and fail the comparison.
        Assert.That(Rows(page).Select(row => string.Join("+",
            new[] { row.normalButton, row.pendingButton, row.finishedButton, row.rejectedButton }.Where(button => button.active)
            .Select(button => button.name.Replace("Button", "")))
            + $" {row.remainText.text}{row.maxText.text}"), Is.EqualTo(cases.Select(one => one.Looks)));
        Assert.That((page.listGroup.alpha, page.remainTextGroup.active), Is.EqualTo((1, false)));
    }

    [Test]
    public void AWordOfTheJudgeIsReadFirst()
    {
        var page = Open(Campaign, Mission("""{"personalLimit":3,"note":"Mind the gulls."}"""));
        Rows(page)[0].OnPressNormal();
        game.Step(0.5f);
        Assert.That((PopupUI.Instance.descriptionText.text, SnapCampaignUploadPreviewUI.HasInstance),
            Is.EqualTo(("Mind the gulls.", false)));
        game.Tap("buttons");
        game.Until(() => SnapCampaignUploadPreviewUI.HasInstance, "the form");
    }

    [Test]
    public void TheCampaignEndsWhileOneLooksAtIt()
    {
        var campaign = Campaign;
        campaign.endDate = DeviceClock.Now.AddDays(1);
        Open(campaign, Mission("{}"));
        // The page holds this same object, so the new date reaches it while it is open. It has to
        // find out by itself within the step below, close and say why.
        campaign.endDate = DeviceClock.Now.AddSeconds(-1);
        game.Step(1.6f);
        Assert.That((SnapCampaignDetailUI.HasInstance, PopupUI.Instance.descriptionText.text),
            Is.EqualTo((false, "snap_campaign_expired".Tr())));
    }

    /// <summary>What is entered, and what the form then says: a question is the last one before it is sent.</summary>
    [TestCase("text", false, "", "please_enter")]
    [TestCase("text", false, "gull", null)]
    [TestCase("text", true, null, null)]
    [TestCase("text", true, "", null)]
    [TestCase("textDate", false, "2024-2-3", "please_enter")]
    [TestCase("textDate", false, "2024-02-03", null)]
    [TestCase("float", false, "HK$1,234.5", null)]
    [TestCase("float", false, "many", "please_enter_the_correct")]
    [TestCase("float", true, "many", null)]
    [TestCase("unknown", false, null, "please_enter")]
    [TestCase("unknown", true, null, null)]
    [TestCase("uploadImage", false, null, "please_enter")]
    [TestCase("staticText", false, null, null)]
    public void WhatIsMissingOrWrongIsNamed(string type, bool optional, string? entered, string? problem)
    {
        var form = Fill(type, optional, entered);
        // A complaint is the message followed by the field's title. An optional field is not held
        // to its format: "many" passes there as a float, but is refused when required. An amount
        // may carry a currency sign and separators, as in "HK$1,234.5", while a date without
        // leading zeros counts as not entered.
        form.OnPressOk();
        game.Step(0.5f);
        Assert.That(PopupUI.Instance.descriptionText.text,
            Is.EqualTo(problem is null ? "snap_campaign_submit_confirmation".Tr() : problem.Tr() + "Words"));
    }

    SnapCampaignUploadPreviewUI Fill(string type, bool optional, string? entered)
    {
        var mission = Mission("{}");
        // Both languages have the same title, so the expected text does not depend on the one in
        // use.
        mission.structure = [mSnapCampaignDetailStructure.Parse(new() { ["type"] = type, ["name"] = "words", ["optional"] = optional,
            ["title"] = new JsonObject { ["zh"] = "Words", ["en"] = "Words" } })];
        var form = SnapCampaignUploadPreviewUI.Instance;
        form.Show(mission);
        game.Step(0.5f);
        // Null leaves the field untouched, which differs from entering an empty text; it also
        // suits types that need no text field.
        if (entered is not null) form.textFields[0].inputField.onEndEdit.Run(entered);
        return form;
    }

    [Test]
    public void PicturesAndAnswersArriveTogether()
    {
        Device.Current.SavePhoto(Picture.Of(SkiaSharp.SKImage.FromBitmap(new(30, 40))).ToPng());
        var mission = Get<List<mSnapCampaignDetail>>(done => Model.GetSnapMissions("snap-photo_walk", done)).First(one => one.IsNormal);
        mission.cameraEnabled = false;
        var form = SnapCampaignUploadPreviewUI.Instance;
        form.Show(mission);
        game.Step(0.5f);
        form.images[0].images[1].OnPressAdd();
        game.Until(() => form.images[0].images[1].texture is not null, "the picture");
        // Answers must suit their type to get past the form's checks: "12" serves as text and as a
        // number, a date needs its full form, and a list takes its first entry.
        foreach (var (i, structure) in mission.structure.Index())
        {
            if (structure.type == "dropDown") form.OnSelected(structure, structure.list[0]);
            if (structure.type is "text" or "textLarge" or "textDate" or "float")
                form.OnEndEdit(structure, structure.type == "textDate" ? "2026-01-31" : "12");
        }
        form.OnPressOk();
        game.Step(0.5f);
        game.Tap(PopupUI.Instance.buttons[1].owner);
        game.Until(() => !SnapCampaignUploadPreviewUI.HasInstance, "the end of the form");
        // Asked of the server afresh, because the mission held here would not show what was really
        // stored.
        var sent = Get<List<mSnapCampaignDetail>>(done => Model.GetSnapMissions("snap-photo_walk", done))
            .First(one => one.id == mission.id);
        Assert.That((sent.status, sent.imageURLs.Count), Is.EqualTo(("pending", 1)));
    }
}
