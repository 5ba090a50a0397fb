/*
 * Drives the status machine of prop parts, where a part has one current status and that status
 * lists the changes that lead out of it. The systems watch for elapsed time, sibling keys,
 * broadcasts, object messages and hits, and pass the wanted status to Ask.
 * sPropPartEnterNextStatus works off the queued wishes: it swaps the status, resets timers, hit
 * points and accident state, and sends out what the new status announces. Hits arrive as
 * flagPropPartReactToItem and are judged by one Answer object per hit. The watching systems leave
 * paused parts alone, but a fitting item can still mend an accident on one.
 */
using When = Streetlore.PropStatusChange.ChangeRequirement;

namespace Streetlore;

/// <summary>Puts parts into their next status, with all that belongs to it.</summary>
public sealed class sPropPartEnterNextStatus : ECS_Systems
{
    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagPropPartChangeToNewStatus>();
        if (wishes.Count == 0) return;
        // Loops over a copy, so that entering a status may change the wish list without breaking
        // the enumeration. A wish for a status that the part does not have is dropped, and the
        // wishes are released together afterwards.
        foreach (var wish in wishes.ToArray())
            if (wish.Part.Status.TryGetValue(wish.NextStatus, out var status)) Enter(wish.Part, status);
        Pool.ReleaseComponentInPool<flagPropPartChangeToNewStatus>();
    }

    static void Enter(cPropPart part, mPropPartStatus status)
    {
        part.CurrentPartStatus = status;
        part.CurrentStatusTime = part.lastAccidentTime = part.targetAccidentTime = 0;
        // Rolled once per stay in a status and shared by its timed changes; sPropPartReactToTime
        // stretches their delays with it.
        part.countChangeStatusTime = Chance.Range(0f, 1);
        // Has to be asked before the flag is cleared below, or the display would not hear that the
        // accident is over.
        if (part.accidentHappended && part.StatusUI.IsAlive()) part.StatusUI.ResumeFromAccident();
        part.accidentHappended = false;
        part.currentStatusHp = status.statusHp;
        // Off first, whatever the old status allowed; it goes on again further down only if the
        // new status wants it.
        part.CatchHandler?.TurnOffCatchable();
        if (status.gainScore > 0) cAdventureScene.Gain(status.gainScore);
        if (status.accident is { performAccident: true }) part.PlanAccident();
        if (status.animationTriggerOnEnterStatus.NotEmpty() && part.Present.anim is { } anim && anim.IsAlive())
            anim.SetTrigger(status.animationTriggerOnEnterStatus);
        Tell(part, status);
        if (status.turnOnCatchable) part.CatchHandler?.TurnOnCatchable();
        if (part.StatusUI.IsAlive()) part.StatusUI.ChangeStatus(status);
        part.autoRequestItemName = part.wantedItem;
        // At most one of the three happens, and speech wins over the web view, which wins over the
        // outside page.
        if (status.requestSpeech) Speak(status);
        else if (status.requestWebView) WebviewUI.Instance.Show(status.openWebViewUrl ?? "");
        else if (status.requestJumpOutWeb) Common.OpenUrl(status.jumpOutWebUrl);
    }

    /// <summary>The scene, its prop, everybody, and what the prop gives for it.</summary>
    static void Tell(cPropPart part, mPropPartStatus status)
    {
        if (status.toSceneSignal.NotEmpty()) flagSceneEvenet.Raise("ToSceneSignalFrom_" + part.PartKey, status.toSceneSignal);
        foreach (var message in status.fromPartReactionMessage) if (message is not null) part.TellProp(message);
        if (status.broadCastMessage.NotEmpty()) flagBroadCastMessage.Send("BroadcastMessageFromPropPart", status.broadCastMessage);
        if (status.resultTriggerOnProp.NotEmpty()) part.Prop.Trigger(status.resultTriggerOnProp);
    }

    static void Speak(mPropPartStatus status)
    {
        if (status.speech.Count == 0) return;
        var speech = Chance.Of(status.speech);
        // The messages are sent from the callback, so parts that wait for them react when the
        // dialogue reports its end and not when it opens.
        NpcDialogUI.Instance.Show(status.localSpeakerName?.GetValue(), status.speakerImageAddress, speech.localContent, () =>
        {
            foreach (var message in status.broadCastOnSpeechEnd)
                if (message is not null) flagBroadCastMessage.Send("speechEndBroadCastMessage", message);
        }, !status.haveToContinueSpeech);
    }
}

public sealed class sPropPartReactToTime : ECS_Systems
{
    public override void Excute()
    {
        foreach (var part in Pool.GetAccessComponentList<cPropPart>())
        {
            if (part.pausePropPartStatusMachine) continue;
            // Both clocks stand still while the part is paused, so a pause delays timed changes
            // and accidents and does not use up their time.
            part.CurrentStatusTime += GameDefine.logicTime;
            if (part.CurrentPartStatus.accident is { performAccident: true } accidents)
            {
                part.lastAccidentTime += GameDefine.logicTime;
                if (part.lastAccidentTime > part.targetAccidentTime) Happen(part, accidents);
            }
            // With time 5, timeCount 4 and a roll of 0.5 the change is due at 5 + 4 * 0.5 = 7.
            bool IsDue(mPropStatusChange change) => part.CurrentStatusTime >= change.time + change.timeCount * part.countChangeStatusTime;
            foreach (var change in part.CurrentPartStatus.changes)
                if (change.requirement == When.Time && IsDue(change)) part.Ask(change.toStatus);
        }
    }

    static void Happen(cPropPart part, mPropStatusAccident accidents)
    {
        // Starts over even when nothing can be drawn, so the next try waits for the full
        // targetAccidentTime again.
        part.lastAccidentTime = 0;
        // Each accident goes into the draw probVal times: weights 3 and 1 give four entries and
        // chances of 75 and 25 percent. Negative weights count as zero, because Repeat throws on
        // them.
        var draw = accidents.accident.SelectMany(one => Enumerable.Repeat(one, Math.Max(0, one.probVal))).ToList();
        if (draw.Count == 0) return;
        var chosen = Chance.Of(draw);
        part.accidentHappended = true;
        // Answer.Fix later compares this attribute with those of the item that hits the part.
        part.accidentRequiredItemAttribute = chosen.requestItemAttribute;
        part.accidentHintsDisplayItemName = chosen.requestItem;
        part.autoRequestItemName = chosen.requestItem;
        if (part.StatusUI.IsAlive()) part.StatusUI.AccidentHappen(chosen.requestItem);
    }
}

/// <summary>Parts hear what their siblings have called out. Each word is taken once.</summary>
public sealed class sPropPartBoardCastKey : ECS_Systems
{
    public override void Excute()
    {
        foreach (var set in Pool.GetAccessComponentList<cPropSet>())
        {
            // Only when some part has taken the key does the sender follow its own change for that
            // success. Keys that nobody takes are noted and then dropped with the rest.
            foreach (var (sender, key) in set.PartBoardCastKey)
                if (IsTaken(set, key)) GoOn(set.PartsDict[sender], key);
                else Log.Note("Trigger Other Failed: " + key);
            set.PartBoardCastKey.Clear();
        }
    }

    /// <summary>
    /// Stops at the first match in the order of PartsDict, so one key moves one part even if
    /// several wait for it. The sender itself is searched too.
    /// </summary>
    static bool IsTaken(cPropSet set, string key)
    {
        foreach (var part in set.PartsDict.Values)
        {
            if (part.pausePropPartStatusMachine) continue;
            foreach (var change in part.CurrentPartStatus.changes)
            {
                if (change.requirement != When.KeyFromOtherPart) continue;
                Log.Note(change.keyToTrigger ?? "");
                if (change.keyToTrigger != key) continue;
                part.Ask(change.toStatus);
                return true;
            }
        }
        return false;
    }

    static void GoOn(cPropPart caller, string key)
        => caller.Ask(caller.CurrentPartStatus.changes
            .Find(change => change.requirement == When.ReactionToOtherPartSuccess && change.reactionKeyToOtherPart == key)?.toStatus);
}

public sealed class sPropPartReactToBroadcastMessage : ECS_Systems
{
    public override void Excute()
    {
        var words = Pool.GetAccessComponentList<flagBroadCastMessage>();
        if (words.Count == 0) return;
        // Only messages with heard set count; the others in the pool are passed over here.
        bool IsSaid(string? key) => words.Exists(word => word.heard && word.message == key);
        foreach (var part in Pool.GetAccessComponentList<cPropPart>())
            if (!part.pausePropPartStatusMachine)
                foreach (var change in part.CurrentPartStatus.changes)
                    if (change.requirement == When.BroadCastMessage && IsSaid(change.keyToTrigger)) part.Ask(change.toStatus);
    }
}

public sealed class sPropPartReactToMono : ECS_Systems
{
    public override void Excute()
    {
        foreach (var part in Pool.GetAccessComponentList<cPropPart>())
        {
            // A paused part keeps its message until it is awake again. An awake one loses it after
            // one look, whether or not a change matched.
            if (part.pausePropPartStatusMachine || part.monoMessageToPart.IsEmpty()) continue;
            bool IsMeant(mPropStatusChange change)
                => change.requirement == When.MessageFromObject && change.keyToTrigger == part.monoMessageToPart;
            part.Ask(part.CurrentPartStatus.changes.Find(IsMeant)?.toStatus);
            part.monoMessageToPart = null;
        }
    }
}

/// <summary>An item that a part had no use for acts like a finger.</summary>
public sealed class sPropPartTriggerTapByItem : SignalSystem<flagTriggerTapReactorByItem>
{
    protected override void Hear(flagTriggerTapReactorByItem tap)
    {
        // The reactor may have gone since Answer.Spark sent the signal. Invoking React runs the
        // same listeners as a real tap, with the place of the hit as its point.
        if (tap.theTapReactor.IsAlive()) tap.theTapReactor.React?.Invoke(tap.happenedPosition);
    }
}

/// <summary>What thrown things, shots and fingers do to a part.</summary>
public sealed class sPropPartReactToItem : SignalSystem<flagPropPartReactToItem>
{
    /// <summary>
    /// The part may have been released between the raising of the signal and its hearing.
    /// </summary>
    protected override void Hear(flagPropPartReactToItem hit) { if (!hit.ThePart.Released) new Answer(hit).Run(); }

    /// <summary>One hit, from what it meets to the spark that tells how it went.</summary>
    sealed class Answer(flagPropPartReactToItem hit)
    {
        readonly cPropPart part = hit.ThePart;
        readonly PickingItemData? data = hit.ThePickingItemData;
        /// <summary>Counts for all that it hurts, also once the item is gone.</summary>
        readonly int charge = hit.ThePickingItemComponent?.powerLevel ?? 0;
        /// <summary>
        /// Spark reads both: handled asks for the good effect instead of the wrong one, and shown
        /// suppresses it.
        /// </summary>
        bool handled, shown;
        /// <summary>
        /// Asked for only at the end of Run. As damage does not end the loop over the changes, a
        /// later change may overwrite it.
        /// </summary>
        string? next;

        public void Run()
        {
            var isAwake = !part.pausePropPartStatusMachine;
            handled = isAwake && part.catchableLevel >= 1 && part.CatchHandler?.TryCatch(data, hit.HappenPosition) == true;
            if (part.onlyCatches)
            {
                if (data is not null) AddressAssetFactory.Order(handled ? "GoodFX" : "WrongFX", hit.HappenPosition);
                return;
            }
            // The pause flag is read afresh and not taken from isAwake, so a pause that begins
            // during TryCatch already counts.
            if (!part.pausePropPartStatusMachine) foreach (var change in part.CurrentPartStatus.changes) if (Try(change)) break;
            // While paused, a tap ends here without effect and a thrown item or shot can only
            // mend. One that does not fit goes on to Spark.
            if (part.pausePropPartStatusMachine && (data is null || Fix(data))) return;
            Spark();
            if (next.NotEmpty() && part.Status.ContainsKey(next)) part.Ask(next);
        }

        /// <summary>
        /// Needs data: it is called only from Fix and behind Accepting, which finds nothing for a
        /// tap.
        /// </summary>
        void Report(bool itemLost, string? result)
            => PlayerActionRecord.ReportItemReactOnPropPart(part.Prop.pointId, part.PartKey, data!.pickingItemName, itemLost, result ?? "");

        /// <summary>Takes the thrown thing out of the scene: it stays with the part.</summary>
        bool Consume()
        {
            if (hit.ThePickingItemComponent is not { Released: false } item) return false;
            Pool.ReleaseEntity(item.Entity);
            // Cleared so that a second change met by the same hit cannot release the item again;
            // Consume then returns false.
            hit.ThePickingItemComponent = null;
            return true;
        }

        bool Fix(PickingItemData data)
        {
            if (!part.accidentHappended || part.accidentRequiredItemAttribute is not { } wanted || !data.itemAttributes.ContainsKey(wanted))
                return false;
            part.accidentHappended = false;
            part.PlanAccident();
            // Happen had replaced this with the item that mends the accident, so the ordinary wish
            // is put back.
            part.autoRequestItemName = part.wantedItem;
            if (part.StatusUI.IsAlive()) part.StatusUI.ResumeFromAccident();
            Report(true, "fixed accident");
            Consume();
            AddressAssetFactory.Order("GoodFX", hit.HappenPosition);
            return true;
        }

        /// <summary>The rule of its status by which the item leads to this result.</summary>
        mPropAction? Accepting(string? key) => part.CurrentPartStatus.actions.Find(action => action.result == key && Accepts(action));

        bool Accepts(mPropAction action)
        {
            if (data is null) return false;
            Log.Note("Check React attributes: " + data.pickingItemName);
            return PropAction.CheckReact(data.itemAttributes, action);
        }

        /// <summary>True when it has been decided: no later change is tried.</summary>
        bool Try(mPropStatusChange change)
        {
            // A tap that meets any change at all counts as handled and shows no effect of its own.
            if (data is null) handled = shown = true;
            switch (change.requirement)
            {
                case When.ReactToKey when Accepting(change.keyToTrigger) is { } action:
                    (next, handled) = (change.toStatus, true);
                    if (action.responseOnItem == PropAction.ResponseOnItem.Keep) Report(false, action.result);
                    else if (Consume()) Report(true, action.result);
                    return true;
                case When.ClickOnIt when data is null:
                    next = change.toStatus;
                    PlayerActionRecord.ReportClickOnPropPart(part.Prop.pointId, part.PartKey);
                    return true;
                case When.ReactionToOtherPartSuccess:
                    // TryAdd keeps one waiting key per part until sPropPartBoardCastKey empties
                    // the dictionary, so further hits before that add nothing. The search goes on,
                    // as the answer comes only later.
                    if (part.SetMother.PartBoardCastKey.TryAdd(part.PartKey, change.reactionKeyToOtherPart ?? "")) handled = true;
                    break;
                case When.DamageFromKeyAndHpReachedZero when Accepting(change.keyToTrigger) is { } action:
                    Hurt(change, action);
                    break;
            }
            return false;
        }

        void Hurt(mPropStatusChange change, mPropAction action)
        {
            var aim = 1f;
            // An aim spot scales the damage and sets shown, so Spark leaves out the general
            // effect.
            if (part.aim is { } spot && spot.IsAlive()) (aim, shown) = (spot.GetAimDamageEffect(hit.HappenPosition), true);
            // Rounded down: an aim of 1.5, a Charged result of 1 and atk 5 make 7.5, which takes
            // 7. With 5 hp left that gives -2, which is set to 0 below and leads to the next
            // status.
            part.currentStatusHp -= (int)MathF.Floor(aim * data!.Charged(charge) * data.atk);
            if (part.currentStatusHp <= 0) (part.currentStatusHp, next) = (0, change.toStatus);
            if (part.StatusUI.IsAlive()) part.StatusUI.UpdateHpBar(part.CurrentPartStatus.statusHp, part.currentStatusHp);
            var taken = action.responseOnItem == PropAction.ResponseOnItem.TakeTheThrowItem && Consume();
            Report(taken || hit.FromBulletShoot, action.result);
            handled = true;
        }

        void Spark()
        {
            if (handled)
            {
                if (!shown) AddressAssetFactory.Order("GoodFX", hit.HappenPosition);
            }
            else if (part.TapReactor.IsAlive() && part.TapReactor.owner.Get<TapReactor>() is { } tap)
            {
                if (data is null) return;                   // a finger, which the reactor has felt itself
                // Comes back through sPropPartTriggerTapByItem: React calls TapToReact, which
                // raises a new hit without data. The return for taps just above keeps that from
                // going round for ever.
                var signal = Pool.AddEntity("ItemTriggerTap").AddComponent<flagTriggerTapReactorByItem>();
                (signal.theTapReactor, signal.happenedPosition) = (tap, hit.HappenPosition);
            }
            else AddressAssetFactory.Order("WrongFX", hit.HappenPosition);
        }
    }
}
