/*
 * Tells stories through ChatLoadManager and writes them in the StoryEditor scene, using clicks,
 * taps and game time as a player or writer would. Telling starts with Tell, which plays a story
 * and counts its endings; once the canvas is active, a test can jump to a line by setting
 * currentSpeech. Writing starts with Desk, which points STREETLORE_DATA at a new temporary folder
 * before loading the scene; Saved reads the result back from disk, and Tidy deletes the folder.
 * The variable and the managers' instances are shared by the whole process, so these tests can't
 * run side by side.
 */
using System.Numerics;

namespace Streetlore.Tests;

public class StoryRules : GameTest
{
    /// <summary>
    /// Without this variable Look does nothing, and no assertion depends on the pictures.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    // ---- told

    (ChatLoadManager Story, Func<int> Ends) Tell(string name)
    {
        // The counter is captured by the handler and handed out as a function, since a returned
        // int would stay at 0. The handler is attached after Play, so an ending is only counted if
        // it comes later than that call.
        var (story, ends) = (Content.Current["stories/StoryPlayer"].Make<ChatLoadManager>(), 0);
        story.Play(name);
        story.onComplete = () => ends++;
        return (story, () => ends);
    }

    int Line => ChatLoadManager.Instance.data.currentSpeech!.index;

    [Test]
    public void AStoryThatCannotBeToldIsOver()
    {
        var (_, ends) = Tell("nobody_wrote_it");
        game.Until(() => ends() == 1, "the adventure to go on");
    }

    [Test]
    public void AStoryBeginsWithWhoeverHasCome()
    {
        // One actor fails to load; the story has to open with the other three instead of waiting
        // for him.
        Assets.Gate = address => address == "StoryMo" ? throw new IOException("He missed the tram.") : true;
        var (story, _) = Tell("story_last_tram");
        game.Until(() => story.UI.canvas.active, "the story");
        Assert.That(story.data.templates.Select(who => who.name), Is.EquivalentTo(["StoryDepot", "StoryTramOne", "StoryTramGoesHome"]));
    }

    [Test]
    public void WhoComesTooLateStaysAway()
    {
        // Here he is held back rather than refused: false keeps the story waiting, and clearing
        // the gate lets him arrive after Close, when nothing may be added to the stage any more.
        Assets.Gate = address => address != "StoryMo";
        var (story, ends) = Tell("story_last_tram");
        game.Step(0.5f);
        Assert.That(story.UI.canvas.active, Is.False, "it waits for him");
        story.Close();
        Assets.Gate = null;
        game.Step(0.5f);
        Assert.That((ends(), story.tool.content.children.Count), Is.EqualTo((1, 0)));
    }

    [Test]
    public void APressCompletesTheLineAndTheNextOneGoesOn()
    {
        var (story, ends) = Tell("story_last_tram");
        game.Until(() => story.UI.canvas.active, "the story");
        var whole = story.data.currentSpeech!.content!.en!;
        game.Step(0.1f);
        Assert.That(story.UI.content.seen, Is.InRange(1, whole.Length - 1));
        story.UI.ClickToNext();
        game.Step(0.1f);
        // The first press only finishes the line: seen jumps to int.MaxValue and the index stays
        // 0. The second press moves on without needing a step.
        Assert.That((story.UI.content.text, story.UI.content.seen, Line), Is.EqualTo((whole, int.MaxValue, 0)));
        story.UI.ClickToNext();
        Assert.That(Line, Is.EqualTo(1));

        // its three ways on wait for an answer, also while lines go on by themselves
        story.UI.AutoButton.Click();
        game.Until(() => story.UI.loadMultiNextPanel.panel.active, "the answers");
        var answers = story.UI.loadMultiNextPanel.content.children.Select(child => child.Get<ChatLoadMultiNextButton>()!).ToList();
        Assert.That(answers.Select(answer => answer.index), Is.EqualTo([2, 3, 4]));
        answers[1].nextBtn.Click();
        Assert.That(Line, Is.EqualTo(3));
        game.Until(() => Line == 2, "the next line, by itself");
        story.SetSkip();
        game.Step(8);
        Assert.That((Line, story.next), Is.EqualTo((2, true)), "held");
        story.data.currentSpeech = story.data.Line(1);
        game.Until(() => story.next, "the question again");
        story.UI.ClickToNext();
        game.Step(0.1f);
        game.Tap(story.UI.skipButton.owner);                // also who is asked may leave
        Assert.That((ends(), story.UI.canvas.active, story.tool.cam.active), Is.EqualTo((1, false, false)));
    }

    /// <summary>The tram needs 3.4 seconds into its depot; a press takes it there at once.</summary>
    [TestCase(false, 3.4f)]
    [TestCase(true, 1)]
    public void ALineWaitsForWhatPlaysBesideIt(bool isHurried, float atMost)
    {
        var (story, _) = Tell("story_last_tram");
        game.Until(() => story.UI.canvas.active, "the story");
        story.data.currentSpeech = story.data.Line(8);
        game.Step(0.9f);
        Assert.That(story.next, Is.False);
        if (isHurried) story.UI.ClickToNext();
        game.Step(atMost);
        var tram = story.data.templates.Find(who => who.name == "StoryTramGoesHome")!.Get<ChatAddressTemplate>()!.timeline!;
        Assert.That((story.next, tram.isPlaying), Is.EqualTo((true, false)));
    }

    /// <summary>He waves to the tram, and cheers as it is in, while his line still stands there.</summary>
    [Test]
    public void GrandpaMoSaysGoodbyeWithHisHands()
    {
        var (story, _) = Tell("story_last_tram");
        game.Until(() => story.UI.canvas.active, "the story");
        story.data.currentSpeech = story.data.Line(8);
        var mo = story.data.templates.Find(who => who.name == "StoryMo")!.Get<ChatAddressTemplate>()!.owner.FirstWithin<Animator>()!;
        var seen = new List<string>();
        // Forty steps of 0.1 seconds outlast the tram's 3.4, and only changes of state are kept,
        // so wave, wave, cheer becomes wave, cheer.
        for (var i = 0; i < 40; i++)
        {
            game.Step(0.1f);
            if (seen.LastOrDefault() != mo.state) seen.Add(mo.state);
        }
        Assert.That(seen, Does.Contain("wave").And.Contain("cheer"));
    }

    /// <summary>
    /// Names come from the story files in the output folder, so a new story_*.json there is tested
    /// without any change here.
    /// </summary>
    static IEnumerable<string?> Stories => Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "content", "stories"), "story_*.json").Select(Path.GetFileNameWithoutExtension);

    /// <summary>The words lie over the lower part of the picture.</summary>
    [TestCaseSource(nameof(Stories))]
    public void WhoeverSpeaksIsSeenAboveTheWords(string name)
    {
        const float words = 162;
        var (story, _) = Tell(name);
        game.Until(() => story.UI.canvas.active, "the story");
        foreach (var line in story.data.json.speech!)
        {
            // Setting the line directly reaches every line, also those behind an answer nobody
            // gives here.
            story.data.currentSpeech = line;
            game.Step(0.5f);
            Look($"{name}-{line.index}");
            // Only an address with an animation counts as a speaker; the rest may lie behind the
            // words.
            foreach (var speaker in line.address!.Where(part => part.currentAnimation is not (null or "")).Select(part => part.addressName))
            {
                // The boxes of the whole body are joined into one, and its middle has to be higher
                // on screen than 162; Y counts upwards.
                var body = Corners(story.data.templates.Find(who => who.name == speaker)!).Aggregate(Bounds.None, (all, corner) => all.With(corner));
                Assert.That(story.tool.cam.Get<Camera>()!.OnScreen(body.middle).Y, Is.GreaterThan(words), $"{speaker} in line {line.index}");
            }
        }

        static IEnumerable<Vector3> Corners(SceneObject thing)
        {
            if (!thing.active) return [];
            // All eight corners are moved into the world, because two opposite ones would not do
            // for a turned model.
            var own = thing.Get<Model>() is { } model ? Enumerable.Range(0, 8).Select(corner => thing.TransformPoint(model.meshes.bounds.Corner(corner))) : [];
            return own.Concat(thing.children.SelectMany(Corners));
        }
    }

    // ---- written

    ChatEditData Desk()
    {
        var folder = Directory.CreateTempSubdirectory("streetlore-desk-").FullName;
        Environment.SetEnvironmentVariable("STREETLORE_DATA", folder);
        Scenes.Load("StoryEditor");
        // The scene being active is not enough; index 0 shows that the first line is loaded.
        game.Until(() => Scenes.active == "StoryEditor" && ChatEditManager.Instance.UI.indexText.text == "0", "the desk");
        return ChatEditManager.Instance.data;
    }

    [TearDown]
    public void Tidy()
    {
        // Only a folder made by Desk is deleted. Tests that told a story leave the variable null
        // or as it was set outside, and it is cleared either way.
        if (Environment.GetEnvironmentVariable("STREETLORE_DATA") is { } folder && folder.Contains("streetlore-desk-"))
            Directory.Delete(folder, true);
        Environment.SetEnvironmentVariable("STREETLORE_DATA", null);
    }

    /// <summary>
    /// Worked out at each use, because the folder changes with each Desk. The name hides
    /// System.IO.File inside this class, hence the full names elsewhere.
    /// </summary>
    static string File => Path.Combine(Device.Current.dataFolder, "_Templates/Items/ChatJson/story_five_minutes.txt");
    static mChatJson Saved() => mChatJson.Parse(Json.ReadObject(System.IO.File.ReadAllText(File)));

    [Test]
    public void ANewLineFollowsTheLast()
    {
        var data = Desk();
        var (ui, cam) = (ChatEditManager.Instance.UI, ChatEditManager.Instance.tool.cam);
        data.SearchSpeechByIndex(7);
        cam.worldPosition = new(1.234f, 0.125f, -604);
        Look("desk");
        ui.nextBtn.Click();
        Assert.That((data.currentSpeech.index, ui.enTitleField.text, ui.enContentField.text), Is.EqualTo((8, "The foreman", "")));
        ui.enContentField.text = "Zzz.";
        ui.saveBtn.Click();
        ui.saveBtn.Click();
        var story = Saved();
        Assert.That(story.speech!.Select(line => line.index), Is.EqualTo(Enumerable.Range(0, 9)), "saved twice, there once");
        Assert.That(System.IO.File.ReadAllText(File), Does.Contain("""{"addressName":"StoryForeman","currentAnimation":"","animation":null,"pos":null,"rota":null,"scale":null}"""));
        var (last, place) = (story.speech![8], story.speech[7].camPos!);
        Assert.That((last.content!.en, last.address!.Select(who => who.addressName).Order().First(), place.x, place.y),
            Is.EqualTo(("Zzz.", "StoryForeman", 1.23f, 0.12f)));
    }

    [Test]
    public void TheDeskOpensWhatWasSaved()
    {
        var data = Desk();
        ChatEditManager.Instance.UI.enContentField.text = "Quiet, please.";
        data.Save();
        Reopen();
        Assert.That(ChatEditManager.Instance.UI.enContentField.text, Is.EqualTo("Quiet, please."));
        System.IO.File.WriteAllText(File, "{half");
        // The first round meets the broken file and gets a readable story all the same; what it
        // saves must turn up in the second round, while the broken text stays untouched.
        for (var i = 0; i < 2; i++)
        {
            Reopen();
            Assert.That(ChatEditManager.Instance.UI.enContentField.text,
                Is.EqualTo(i == 0 ? data.json.speech![0].content!.en : "Beside it."));
            ChatEditManager.Instance.UI.enContentField.text = "Beside it.";
            ChatEditManager.Instance.data.Save();
        }
        Assert.That(System.IO.File.ReadAllText(File), Is.EqualTo("{half"), "it may still be mended");

        void Reopen()
        {
            Scenes.Load("StoryEditor");
            // The old desk also shows index 0, so a different data object proves that the new one
            // is there.
            game.Until(() => ChatEditManager.Instance.data != data && ChatEditManager.Instance.UI.indexText.text == "0", "the desk");
            data = ChatEditManager.Instance.data;
        }
    }

    [Test]
    public void WaysAreChangedAndFoundBack()
    {
        var data = Desk();
        var ui = ChatEditManager.Instance.UI;
        data.SearchSpeechByIndex(2);
        ui.multiNextBtn.Click();
        game.Step(0.2f);
        Look("desk-ways");
        var row = ui.multiNextPanel.content.children[0].Get<ChatEditMultiNextButton>()!;
        (row.nextindexField.text, row.enContentField.text) = ("6", "Say nothing.");
        Assert.That((data.currentSpeech.nextIndex![0].index, data.currentSpeech.nextIndex[0].title!.en), Is.EqualTo((6, "Say nothing.")));
        row.nextBtn.Click();
        Assert.That(data.currentSpeech.index, Is.EqualTo(6));
        ui.backBtn.Click();
        game.Step(0.2f);
        Look("desk-back");
        Assert.That(ui.multiBackPanel.content.children.Select(child => child.Get<ChatEditMultiBackButton>()!.indexText.text),
            Is.EqualTo(["2", "3"]));
        ui.multiBackPanel.content.children[1].Get<ChatEditMultiBackButton>()!.confirmBtn.Click();
        Assert.That(data.currentSpeech.index, Is.EqualTo(3));
    }

    [Test]
    public void TheCastIsChosenForEachLine()
    {
        var data = Desk();
        var (ui, tool) = (ChatEditManager.Instance.UI, ChatEditManager.Instance.tool);
        ui.addAddressField.text = "StoryMo";
        ui.addAddressBtn.Click();
        game.Until(() => data.json.address!.Exists(who => who.addressName == "StoryMo"), "Grandpa Mo");
        ui.selectAddressBtn.Click();
        ChatEditAddressButton Row(string name)
            => ui.addressPanel.content.children.Select(child => child.Get<ChatEditAddressButton>()!)
            .Single(row => row.addressNameText.text == name);
        (Row("StoryMo").addressToggle.value, Row("StoryMillie").addressToggle.value) = (true, false);
        Row("StoryMo").aniBtn.Click();
        game.Step(0.2f);
        Look("desk-cast");
        ui.addressAnimationPanel.content.children[3].Get<ChatEditAddressAnimationButton>()!.button.Click();
        ui.addressPanel.confirmBtn.Click();
        game.Step(0.4f);
        Look("desk-mo");
        Assert.That(tool.cam.worldPosition.X, Is.EqualTo(-0.9f).Within(0.001), "it looks at him");
        data.Save();
        // Millie's toggle takes her out of the line and Mo's brings him in; laugh is the fourth
        // animation, chosen above.
        Assert.That(Saved().speech![0].address!.Select(who => (who.addressName, who.currentAnimation)),
            Is.EquivalentTo([("StoryPark", ""), ("StoryForeman", "talk"), ("StoryMo", "laugh")]));
    }
}
