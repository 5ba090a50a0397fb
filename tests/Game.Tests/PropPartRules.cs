/*
 * Checks how prop parts move from status to status, how props are built from scene records and
 * give up what they hold, and how things answer a gaze or a camera view. The part tests go through
 * three helpers: Written puts a plan through JSON and into a part, Hit queues a tap or a thrown
 * item and runs the reaction, and Next carries out the status change that is waiting. The prop
 * tests first call Known for the game data, then Build for points and props, and run the ending
 * systems by hand in order. The fixture's part, prop, thing and game come from PropTest and are
 * shared by the helpers.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What the parts of a prop do is written in their records: here as designers write it, sent as the server sends it.</summary>
public class PropPartRules : PropTest
{
    /// <summary>
    /// Key and time stay at their defaults for rules that do not need them: a Time rule gives no
    /// key, a ClickOnIt rule neither.
    /// </summary>
    static PropStatusChange On(PropStatusChange.ChangeRequirement what, string to, string key = "", float time = 0)
        => new() { requirement = what, toStatus = to, keyToTrigger = key, time = time };
    /// <summary>
    /// With keeps set, it is the prop that keeps the thing: the response becomes TakeTheThrowItem,
    /// and the hit test then finds the thrown item released. Without it the item survives the hit.
    /// </summary>
    static PropAction Takes(string result, string attribute, bool keeps = false)
        => new() { result = result, attribute = [new() { field = attribute }],
            responseOnItem = keeps ? PropAction.ResponseOnItem.TakeTheThrowItem : PropAction.ResponseOnItem.Keep };
    /// <summary>
    /// Each attribute gets the value 1, and a name given twice would throw in ToDictionary. The
    /// effect of 0.5 makes charge count: power level 2 gives a factor of 0.5 × 2 + 1 = 2.
    /// </summary>
    static PickingItemData Item(int atk, params string[] attributes)
        => new() { atk = atk, itemAttributes = attributes.ToDictionary(one => one, _ => 1),
            powerProperties = new() { powerLevelEffect = 0.5f } };

    /// <summary>
    /// Brings a part to the start of a plan. Status keys must differ, and the default status must
    /// be among them, or the dictionary throws here before the test proper begins.
    /// </summary>
    static void Written(cPropPart part, object plan)
    {
        // Writing and parsing again puts the record's parser under test too, so a field that gets
        // lost in JSON fails the tests that rely on it.
        var record = mPropSetPartData.Parse(Json.ReadObject(Json.Write(plan)));
        part.Status = record.status.ToDictionary(status => status.key!);
        // The first status is set directly and not through sPropPartEnterNextStatus, so nothing
        // that entering a status sets off happens for it. That is why its hit points have to be
        // copied by hand.
        part.CurrentPartStatus = part.Status[record.defaultStatus!];
        part.currentStatusHp = part.CurrentPartStatus.statusHp;
    }

    /// <summary>
    /// The first status given is the one the part starts in, so the order of the arguments matters.
    /// </summary>
    void Written(params PropSetPartStatus[] status)
        => Written(part, new PropSetPartData { key = "Lid", defaultStatus = status[0].key, status = [.. status] });

    /// <summary>
    /// Asking changes the state: a change that is waiting takes effect here. In a tuple, what
    /// stands left of Next() is read before the change and what stands right of it after.
    /// </summary>
    string? Next()
    {
        Run<sPropPartEnterNextStatus>();
        return part.CurrentPartStatus.key;
    }

    /// <summary>
    /// Null data stands for a plain tap, data alone for a thing without charge, and an item
    /// component brings its power level along. The reaction runs at once, but a new status shows
    /// only after Next().
    /// </summary>
    void Hit(PickingItemData? data, cPickingItem? item = null)
    {
        flagPropPartReactToItem.Raise("test", part, default, data, item);
        Run<sPropPartReactToItem>();
    }

    /// <summary>
    /// One hit takes 100 for every rule that accepts it: 300 hit points leave 200 with one rule and
    /// 100 with two.
    /// </summary>
    [TestCase(1, 200, false)]
    [TestCase(2, 100, false)]                               // each rule that takes it hurts
    [TestCase(2, 100, true)]                                // as much as the first, which has used it up
    public void AHitCountsByItsAimAndCharge(int rules, int left, bool isUsedUp)
    {
        part.aim = new SceneObject("aim").Add<PropPartAim>();
        // Repeat hands out the same rule object again and again; in the JSON it is written once
        // per entry, so the part gets as many rules as the case asks for.
        var hurts = Enumerable.Repeat(On(PropStatusChange.ChangeRequirement.DamageFromKeyAndHpReachedZero, "broken", "hit"), rules);
        Written(new PropSetPartStatus { key = "whole", statusHp = 300, changes = [.. hurts], actions = [Takes("hit", "atk", isUsedUp)] },
            new PropSetPartStatus { key = "broken" });
        // A new item for each throw, because a used-up one is released by its hit and cannot be
        // thrown again.
        cPickingItem Charged()
        {
            var item = Pool.AddEntity("item").AddComponent<cPickingItem>();
            item.powerLevel = 2;
            return item;
        }
        var first = Charged();
        Hit(Item(10, "atk"), first);
        Assert.That(first.Released, Is.EqualTo(isUsedUp));
        // The hit points are read before Next() runs, and "whole" shows that damage short of zero
        // changes no status.
        Assert.That((part.currentStatusHp, Next()), Is.EqualTo((left, "whole")), "5 × (0.5 × 2 + 1) × 10 a rule");
        // The attack is 10 again, but the action asks for the attribute "atk", and this item has
        // just "wet". The attribute decides whether a hit counts, not the attack value.
        Hit(Item(10, "wet"));
        Assert.That(part.currentStatusHp, Is.EqualTo(left), "water does not hurt it");
        // With one rule the second of these hits already brings 200 down to zero, with two rules
        // the first does. The status waits for Next(), so the later hits land on a part that is
        // spent and must not disturb the change.
        for (var i = 0; i < 4; i++) Hit(Item(10, "atk"), Charged());
        Assert.That(Next(), Is.EqualTo("broken"));
    }

    [Test]
    public void TheLastChangeThatIsDueWins()
    {
        // Both rules fall due in the same run, so that their order in the list alone settles which
        // one wins.
        Written(new PropSetPartStatus { key = "waits",
            changes = [On(PropStatusChange.ChangeRequirement.Time, "first", time: 0.1f),
                On(PropStatusChange.ChangeRequirement.Time, "second", time: 0.1f)] }, new() { key = "first" }, new() { key = "second" });
        // One run is too short for 0.1 seconds and two are enough. The Next() in between proves
        // that nothing was waiting early.
        Run<sPropPartReactToTime>();
        Assert.That(Next(), Is.EqualTo("waits"));
        Run<sPropPartReactToTime>();
        // The clock starts again at zero in the new status; otherwise a Time rule there would
        // count the seconds spent in the old one.
        Assert.That((Next(), part.CurrentStatusTime), Is.EqualTo(("second", 0f)));
    }

    [Test]
    public void TroubleStopsTheClockUntilTheRightThingComes()
    {
        // A probability of 1 on the first entry and none given on the second make "water" the
        // thing asked for. The cool-down of 60 is far longer than the few runs after the rescue,
        // so no second accident is expected there.
        Written(new PropSetPartStatus
        {
            key = "cooks", accident = new() { performAccident = true, coolDown = 60,
                accident = [new() { requestItemAttribute = "wet", requestItem = "water", probVal = 1 },
                    new() { requestItemAttribute = "never" }] },
            changes = [On(PropStatusChange.ChangeRequirement.Time, "done", time: 0.2f),
                On(PropStatusChange.ChangeRequirement.ClickOnIt, "tasted")],
        }, new() { key = "done" }, new() { key = "tasted" });
        // Two runs cover 0.1 seconds in the test above, so ten would be more than enough for the
        // 0.2 of "done" if the clock were not stopped.
        for (var i = 0; i < 10; i++) Run<sPropPartReactToTime>();
        // The tap would lead to "tasted" at any other time, and the attack has an attribute nobody
        // asked for. Neither may count while the trouble lasts.
        Hit(null);
        Hit(Item(1, "atk"));
        Assert.That((part.autoRequestItemName, Next()), Is.EqualTo(("water", "cooks")), "it burns, and nothing else counts");
        // An attack of 0 is enough, as the request looks for the attribute "wet". After that the
        // clock goes on and three runs lead to "done".
        Hit(Item(0, "wet"));
        for (var i = 0; i < 3; i++) Run<sPropPartReactToTime>();
        Assert.That((part.accidentHappended, Next()), Is.EqualTo((false, "done")));
    }

    /// <summary>
    /// The link is set in all three cases, so they show an order of precedence: speech keeps both
    /// pages shut, the page in the game comes before the link, and the link opens outside when it
    /// is alone.
    /// </summary>
    [TestCase(true, true, true, false, 0)]                  // who speaks opens no page
    [TestCase(false, true, true, true, 0)]
    [TestCase(false, false, true, false, 1)]
    public void APartSpeaksOrOpensAPageInTheGameOrOutside(bool speaks, bool page, bool link, bool opensInGame, int opensOutside)
    {
        Written(new PropSetPartStatus { key = "waits" }, new PropSetPartStatus
        {
            key = "tells", requestSpeech = speaks, requestWebView = page, openWebViewUrl = "https://streetlore.example/menu",
            requestJumpOutWeb = link, jumpOutWebUrl = "https://streetlore.example/tram",
        });
        Content.Current["UIController"].Make(game.canvas.owner);
        // Ask leaves a change waiting. Next() stands first in the tuple below, so the status is
        // entered before the pages are counted.
        part.Ask("tells");
        Assert.That((Next(), WebviewUI.HasInstance, Device.Current.opened.Count), Is.EqualTo(("tells", opensInGame, opensOutside)));
    }

    [Test]
    public void ADraftIsEnoughForPartsThatTalk()
    {
        // Plans name just the fields the designer filled in, and the parser has to cope with the
        // rest missing. The second part shares the first one's mother and presenter, as two parts
        // of one prop do.
        var (other, knocks) = (Pool.AddEntity("PropPart").AddComponent<cPropPart>(),
            new PropStatusChangePlan { requirement = PropStatusChange.ChangeRequirement.ReactionToOtherPartSuccess,
                reactionKeyToOtherPart = "knock", toStatus = "heard" });
        (other.PartKey, other.SetMother, other.Present) = ("Door", part.SetMother, part.Present);
        // The keys here match the keys in the two plans, so that a knock on the Lid can reach the
        // Door through the mother they share.
        part.SetMother.PartsDict = new() { ["Lid"] = part, ["Door"] = other };
        Written(part, new PropSetPartPlan { key = "Lid", defaultStatus = "quiet",
            status = [new() { key = "quiet", changes = [knocks] }, new() { key = "heard" }] });
        // The key "knock" ties the two together: it opens the Door, and the Lid's own rule waits
        // for the success of that same key.
        Written(other, new PropSetPartPlan { key = "Door", defaultStatus = "shut",
            status = [new() { key = "shut",
                changes = [new() { requirement = PropStatusChange.ChangeRequirement.KeyFromOtherPart, keyToTrigger = "knock",
                    toStatus = "open" }] }, new() { key = "open", resultTriggerOnProp = "gift" }] });
        // A tap alone does not move the Lid. Its key must first be carried to the Door by
        // sPropPartBoardCastKey, and the Door's success lets the Lid change too.
        Hit(null);
        Assert.That(Next(), Is.EqualTo("quiet"));
        Run<sPropPartBoardCastKey>();
        // One Next() changes both parts, so it has to come first in the tuple. Single() also
        // demands that the open door gave its "gift" exactly once.
        Assert.That((Next(), other.CurrentPartStatus.key, prop.triggerKey.Single()),
            Is.EqualTo(("heard", "open",
                new PropResult.TriggerInfo("gift", PropResult.TriggerInfo.TriggerReason.PartStatusChange, 0, "", false))));
        Hit(null);
        Run<sPropPartBoardCastKey>();
        Assert.That(Next(), Is.EqualTo("heard"), "an open door hears nobody");
    }

    // ---- props from the records of a scene

    static mAdventure_PropsSpawnPoint Stands(int id, PropSpawnType type, string drops = "[]")
        => mAdventure_PropsSpawnPoint.Parse(Json.ReadObject($$"""{ "pPointID": {{id}}, "type": "{{type}}", "prop": { "propName": "crate", "drops": {{drops}} } }"""));

    /// <summary>
    /// Has to run before Build, since the spawn records name just "crate" and find the rest here. A
    /// pickup has 1 hit point, other props have 3, and "hit" is the result that costs some. The
    /// items known are "a" and "b", and "a" alone has a model address.
    /// </summary>
    static void Known(string template, bool isPickup = false) => DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""
        { "version": "1", "missions": {}, "items": [ { "_id": "a", "name": "a", "addresses": { "itemAssetAddress": "models/items/apple" }, "displayName": {}, "description": {}, "properties": {} }, { "_id": "b", "name": "b", "addresses": {}, "displayName": {}, "description": {}, "properties": {} } ],
          "props": [ { "name": "crate", "propData": { "hp": {{(isPickup ? 1 : 3)}}, "isPickup": {{(isPickup ? "true" : "false")}}, "propViewAddress": "{{template}}" }, "actionData": { "resultData": [ { "resultName": "gift" }, { "resultName": "hit", "hpDamage": true } ] } } ] }
        """)));

    /// <summary>
    /// Makes points numbered from 1, builds the records on them and gives the models half a second
    /// to load. The fixture's own prop is left out of the result, so counts cover just what the
    /// records made.
    /// </summary>
    List<cProp> Build(PropSpawnType kind, int points, params mAdventure_PropsSpawnPoint[] records)
    {
        new SceneObject("core").Add<VogECS_Core>();
        for (var i = 1; i <= points; i++) new SceneObject("point" + i).Add(new PropSpawnPoint { pPointID = i, type = kind });
        // The points are looked up in the pool, so they get a step of the scene before Build asks
        // for them.
        game.host.Step();
        PropSetup.Build([.. records], record => PropSpawnPoint.GetPropSpawnPointFromPool(record.type, record.pPointID), false);
        game.Step(0.5f);
        return [.. Pool.GetAccessComponentList<cProp>().Where(one => one != prop)];
    }

    [Test]
    public void EachPointTakesOneProp()
    {
        Known("props/SupplyCrate");
        // The records are numbered 7 to 10 and the points 1 to 3, so no number matches and each
        // record takes a point that is still free. The fourth finds none and makes no prop.
        var made = Build(PropSpawnType.target, 3, [.. Enumerable.Range(7, 4).Select(id => Stands(id, PropSpawnType.target))]);
        Assert.That(made.Select(one => one.pointId), Is.EqualTo(new[] { 7, 8, 9 }));
        Assert.That(made.Select(one => one.root!.parent).Distinct().Count(), Is.EqualTo(3));
    }

    [TestCase("props/SupplyCrate", 1)]
    [TestCase("props/NobodyMadeThis", 0)]
    public void AMissingModelKeepsNobodyWaiting(string template, int props)
    {
        // The count of things still loading must come back to 0 even when the model does not
        // exist, or whoever waits for it would wait forever.
        Known(template);
        Assert.That((Build(PropSpawnType.prop, 1, Stands(1, PropSpawnType.prop)).Count, VogECS_Core.Instance.loadingCount),
            Is.EqualTo((props, 0)));
    }

    [Test]
    public void WhatAPropHoldsComesOutOneByOne()
    {
        Known("props/SupplyCrate");
        // Covers four kinds of entry: a negative count without a key becomes 1, a positive one
        // stays, a negative one under the key "gift" stays as it is, and "lost" is a key that no
        // result of the crate has.
        var box = Build(PropSpawnType.prop, 1, Stands(1, PropSpawnType.prop, """[ { "itemName": "a", "count": -2 }, { "itemName": "b", "count": 2 }, { "itemName": "c", "dropKey": "gift", "count": -2 }, { "itemName": "d", "dropKey": "lost" } ]""")).Single();
        Assert.That(box.dropItemList!.Select(drop => (drop.itemName, drop.amount)), Is.EqualTo(new[] { ("a", 1), ("b", 2) }));
        Assert.That(box.dropItemInReactionData["gift"].Single().amount, Is.EqualTo(-2), "it never runs out");
        // Three taps use up the 3 hit points. The damage is worked out by
        // sPropTriggerActionResult, and sPropStartEnd then takes away the reactor for thrown
        // things, so a crate that is ending accepts none.
        for (var i = 0; i < 3; i++) box.tapReactor!.TapToDamage(default);
        Run<sPropTriggerActionResult>();
        Run<sPropStartEnd>();
        Assert.That((box.hp, box.throwItemReactor), Is.EqualTo((0, (PropInteractToThrowItem?)null)));
        game.Step(0.5f);
        Run<sPropEnd>();
        // Reads the pool anew at every call, so the same question can be asked after each step.
        List<string> Drops() => [.. Pool.GetAccessComponentList<cDropItem>().Select(drop => drop.itemName)];
        Assert.That((box.Released, Drops()), Is.EqualTo((true, new List<string> { "a" })));
        // The crate is already released here, yet "b" still comes out: the dropper lives on
        // without its prop and is gone once it has finished.
        game.Step(0.25f);
        Assert.That(Drops(), Is.EqualTo(new[] { "a", "b" }));
        game.Step(0.25f);
        Assert.That(game.All("ItemDropper"), Is.Empty);
    }

    [Test]
    public void EachKnockShakesOneAppleLooseAndTheLastOnesFallWithTheTree()
    {
        Known("props/OldTree");
        var tree = Build(PropSpawnType.prop, 1, Stands(1, PropSpawnType.prop, """[ { "itemName": "b" }, { "itemName": "a", "dropKey": "hit", "count": 1 }, { "itemName": "a", "dropKey": "hit", "count": 1 } ]""")).Single();
        // Hanging counts the drops still bound to the result "hit", Loose those already drawn to
        // the player. Together they must stay at two; the "b" without a key shows up in neither.
        int Hanging() => tree.dropItemInReaction["hit"].Count;
        int Loose() => Pool.GetAccessComponentList<cAttractObject>().Count(drop => drop.AbstractToPlayer);
        tree.actionsByItem = [mPropAction.Parse(Json.ReadObject("""{ "result": "hit", "attribute": [ { "field": "atk", "value": 1, "check": "gte" } ] }"""))];
        Assert.That((Hanging(), Loose()), Is.EqualTo((2, 0)));
        // Each pair holds the attack and the apples left hanging after it. The item's attack value
        // is 1 both times; "wet" instead of "atk" makes the first knock miss the action.
        foreach (var (attack, hanging) in new[] { (0, 2), (1, 1) })
        {
            // The flag is filled in by hand on an entity of its own. sPropReactToItem matches it
            // with the tree's actions, and sPropTriggerActionResult then carries out the result,
            // so their order matters.
            var hit = Pool.AddEntity("hit").AddComponent<flagPropReactToItem>();
            (hit.TheProp, hit.ThePickingItemData, hit.ThePickingItemComponent, hit.FromBulletShoot) = (tree,
                Item(1, attack > 0 ? "atk" : "wet"), null, true);
            Run<sPropReactToItem>();
            Run<sPropTriggerActionResult>();
            Assert.That((Hanging(), Loose()), Is.EqualTo((hanging, 2 - hanging)));
        }
        while (tree.hp > 0) sPropTriggerActionResult.DamageToProp(tree, 1);
        // Once the hit points are gone, the start of the ending sets free the apple that no knock
        // had shaken loose.
        Run<sPropStartEnd>();
        Assert.That((Hanging(), Loose()), Is.EqualTo((0, 2)));
    }

    [Test]
    public void WhatLiesOnTheGroundIsPickedUpByATap()
    {
        Known("props/SupplyCrate", isPickup: true);
        var shell = Build(PropSpawnType.prop, 1, Stands(1, PropSpawnType.prop, """[ { "itemName": "a" } ]""")).Single();
        // Both are kept before the tap, because the prop is released by it and could not be asked
        // for them afterwards.
        var (place, lying) = (shell.root!.worldPosition, shell.pickUpObject!);
        Assert.That((shell.present, shell.ui, shell.hp), Is.EqualTo(((PropPresentController?)null, (StatusDisplay?)null, 1)));
        // One tap is enough for the single hit point, and sPropEnd follows without sPropStartEnd.
        // The step of the scene afterwards lets the object on the ground disappear.
        lying.Get<TapReactor>()!.React!(place);
        Run<sPropTriggerActionResult>();
        Run<sPropEnd>();
        game.host.Step();
        Assert.That((shell.Released, lying.IsAlive(), Pool.GetAccessComponentList<cDropItem>().Single().itemName),
            Is.EqualTo((true, false, "a")));
    }

    // ---- being looked at

    [Test]
    public void AThingGlowsWhileItIsLookedAt()
    {
        // An eye at the origin without any turn looks along +z, so the thing stands three units
        // ahead. Its unit box reaches from y -0.2 to 0.8 and so crosses the line of sight.
        thing.position = new(0, 0.3f, 3);
        thing.layer = 11;
        thing.Add(new Collider { shape = ColliderShape.Box, size = Vector3.One });
        var seen = thing.Add<FocusReactObject>();
        var eye = new SceneObject("eye");
        eye.Add<FocusDetect>();
        float Glow() => Material.Of(thing).GetNumber("_RimProcess");
        game.Step(0.25f);
        var half = Glow();
        game.Step(0.4f);
        // A quarter of a second gives about half the glow, so the full glow takes about half a
        // second. The half is compared loosely because it hangs on frame times, the full one
        // exactly because it must stop at 1.
        Assert.That((half, Glow()),
            Is.EqualTo((0.5f, 1f)).Using<ValueTuple<float, float>>((a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.1f && a.Item2 == b.Item2));
        // Looking away for 0.2 seconds leaves the glow part of the way down. One frame of looking
        // back may move it a little, but must not make it jump to 0 or 1.
        eye.angles = new(0, 90, 0);
        game.Step(0.2f);
        half = Glow();
        eye.angles = default;
        game.host.Step();
        Assert.That(Glow(), Is.EqualTo(half).Within(0.1f), "it goes on from where it stood");
    }

    [Test]
    public void AThingSaysWhatItIsWhileItIsLookedAt()
    {
        thing.position = new(0, 0.3f, 3);
        thing.Add(new Collider { shape = ColliderShape.Box, size = Vector3.One });
        thing.Add(new FocusReactDisplayText { displayText = "Sign__fruit", displayPos = new("above", thing) });
        var eye = new SceneObject("eye");
        eye.Add<FocusDetect>();
        // The eye starts out turned away, so the label is first met hidden: it is built in advance
        // and then switched on and off with the gaze, each time within one frame.
        eye.angles = new(0, 90, 0);
        game.Step(0.2f);
        // The label hangs under "above", which is itself the one child of the thing, hence two
        // steps down.
        var label = thing.children.Single().children.Single();
        Assert.That((label.Get<PropTextController>()!.text.text, label.active), Is.EqualTo(("Sign__fruit".Tr(), false)));
        eye.angles = default;
        game.host.Step();
        Assert.That(label.active);
        eye.angles = new(0, 90, 0);
        game.host.Step();
        Assert.That(label.active, Is.False);
    }

    [Test]
    public void TheCameraGlidesToAViewAndHome()
    {
        var eye = new SceneObject("eye") { position = new(1, 0, 0) };
        var main = new SceneObject("camera", eye).Add<Camera>();
        var view = new SceneObject("view") { position = new(1, 4, 0) };
        // The view is off while the manager starts, so the camera begins at its home under the eye
        // and the later switch sets off a glide.
        view.SetActive(false);
        view.Add(new VirtualCamera { fov = 30 });
        new SceneObject("manager").Add<VirtualCameraManager>();
        game.Step(0.1f);
        view.SetActive(true);
        game.Step(0.5f);
        // Halfway up to 4 after half a second, so the glide takes about one second. At 1.1 seconds
        // it must have arrived exactly, with the view's field of 30.
        Assert.That(main.owner.worldPosition.Y, Is.EqualTo(2).Within(0.2));
        game.Step(0.6f);
        Assert.That((main.owner.worldPosition, main.fov), Is.EqualTo((new Vector3(1, 4, 0), 30f)));
        view.SetActive(false);
        // Home has moved while the camera was away. It must end where the eye is now, at 5, and
        // not where it set out from, at 1.
        eye.position = new(5, 0, 0);
        game.Step(1.1f);
        Assert.That((main.owner.worldPosition, main.fov), Is.EqualTo((new Vector3(5, 0, 0), 60f)));
    }
}
