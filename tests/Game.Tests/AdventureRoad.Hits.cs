/*
 * Hits freshly built targets with the items from the written world that can be thrown or shot, and
 * compares the answers with what a case expects. Hit first clears the street, has Stand build the
 * target, lets the player take the item and send it off, and then watches for an answer. Stand
 * works in two halves: it builds at once, and the function it returns is called a moment later,
 * when the target stands there and its state can be noted. The pool has to be empty of older props
 * and parts, because the new ones are found by their place in its lists.
 */
using System.Numerics;
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>Everything that leaves the hand, from apples to paint: things answer all of it, and creatures feel only shots.</summary>
    [TestCase("lantern_post", "awake", "awake", "awake", "awake")]
    [TestCase("snack_gong", "rings", "rings", "rings", "rings")]
    [TestCase("supper_gong", "hurt", "hurt", "hurt", "hurt")]
    [TestCase("wooden_crate", "", "hurt", "", "hurt")]
    [TestCase("fuse_box", "", "", "hurt", "hurt")]
    [TestCase("scallion_slime", "", "", "", "hurt")]
    [TestCase("double_scoop", "", "", "", "hurt")]
    public void WhateverIsThrownOrShotIsAnswered(string target, string softThrow, string hardThrow, string softShot, string hardShot)
    {
        using (game = new Headless())
        {
            Begin("first_lantern");
            // Mismatches are collected instead of asserted at once, so that one run names all the
            // items that are answered wrongly.
            List<string> wrong = [];
            foreach (var item in Written("items"))
            {
                var (name, action) = ((string)item["name"]!, (string)item["action"]!);
                // An item whose first action is something else still counts if its second is to be
                // thrown.
                if (action != "shootWith" && action != "throwOut" && (string?)item["second"] != "throwOut") continue;
                // Hard is what has an attack value. For the wooden crate that decides between no
                // answer and "hurt"; whether it is a throw or a shot makes no difference to it.
                var isHard = item["attributes"]!["atk"] is not null;
                var wanted = action == "shootWith" ? isHard ? hardShot : softShot : isHard ? hardThrow : softThrow;
                if (Hit(target, name) is var answer && answer != wanted) wrong.Add($"{name}: {answer}");
            }
            Assert.That(wrong, Is.Empty);
        }
    }

    static IEnumerable<JsonNode> Written(string entries)
        => JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world", entries + ".json")))![entries]!.AsArray()!;

    /// <summary>What becomes of a new one, alone in the street, that is hit by this.</summary>
    string Hit(string target, string item)
    {
        const float Patience = 1.2f;
        game.Step(0.1f);                                    // the last shots are on their way, and their hits are counted
        // Shots may lie among the roots or still hang on the point they are fired from. The copy
        // below is needed because destroying them changes the lists being walked.
        var shots = game.host.roots.Concat(PlayerInAdventure.Instance.shootFromPoint.children).Where(thing => thing.Get<NervousBullet>() is not null);
        foreach (var shot in shots.ToArray()) shot.Destroy();
        game.Step(0.1f);
        // Entity and object go separately: the pool forgets the one, and the other is destroyed if
        // something has not already done so. The copy is made first, since releasing changes the
        // pool's lists.
        foreach (var old in Pool.GetAccessComponentList<cProp>().Select(prop => (prop.Entity, prop.root))
            .Concat(Pool.GetAccessComponentList<cMonster>().Select(monster => (monster.Entity, monster.unit.root))).ToArray())
        {
            Pool.ReleaseEntity(old.Entity);
            if (old.root.IsAlive()) old.root.Destroy();
        }
        foreach (var part in Pool.GetAccessComponentList<cPropPart>().ToArray()) Pool.ReleaseEntity(part.Entity);
        var place = new SceneObject("place") { position = new(0, 0, 5), angles = new(0, 180, 0) };
        var arrive = Stand(target, place);
        game.Step(0.1f);
        var (aim, look) = arrive();
        var own = DataCollection.GetItemBlueprint(item)!;
        var entry = cItemInventory.Mine!.Take(item, own, 1);
        // Set outright, so that the count is one whatever was there before.
        entry.amount = 1;
        Streetlore.Hand.Take(entry);
        game.Until(() => cItemPicker.Instance is { currentHolding.itemData.pickingItemName: var held } && held == item, item);
        game.Step(0.1f);
        // The item before this one may have left a waiting time that would swallow the shot.
        cItemPicker.Instance.coolDown = 0;
        // A shot goes the usual way through the action. Anything else is thrown by its controller,
        // because the main action of an apple, say, would not be a throw.
        if (own.mainAction == Item.Action.shootWith)
        {
            AimShot(aim);
            AdventureAction.TakeAction(own.mainAction, false);
        }
        else cItemPicker.Instance.currentHolding!.pickItemController!.ThrowTo(aim);
        for (var start = game.host.time; look() == "" && game.host.time - start < Patience;) game.Step(0.05f);
        var answer = look();
        place.Destroy();
        return answer;
    }

    /// <returns>Tells, once it stands there, where to aim at, and how to see what has become of it.</returns>
    static Func<(Vector3 Aim, Func<string> Look)> Stand(string name, SceneObject place)
    {
        if (DataCollection.GetMonsterBlueprint(name) is not null)
        {
            var record = mAdventure_Monster.Parse(Json.ReadObject($$"""{ "monsterName": "{{name}}" }"""));
            var monster = MonsterFactory.OrderAnMonster(record, place.Add<MonsterSpawnPoint>(), false).monster;
            return () =>
            {
                // Held still from here on, so that the spot aimed at stays right while the shot
                // flies.
                monster.monsterMind.canRun = false;
                return (Spot(monster), () => monster.monsterMind.beAttackedTime > 0 ? "hurt" : "");
            };
        }
        var point = place.Add<PropSpawnPoint>();
        PropSetup.Build([mAdventure_PropsSpawnPoint.Parse(Json.ReadObject($$"""{ "prop": { "propName": "{{name}}" } }"""))], _ => point, false);
        var (prop, parts) = (Pool.GetAccessComponentList<cProp>()[0], Pool.GetAccessComponentList<cPropPart>());
        return () =>
        {
            var part = parts[0];
            var (status, works) = (part.CurrentPartStatus, part.monoComponents.OfType<PropComponent_ShootDamageSystem>().FirstOrDefault());
            // Some props have no collider on the part, some none at all but on their damage
            // points, so these are tried in turn.
            var shape = part.Present.partCollider ?? prop.present?.colliderObject ?? works!.DamagePoints[0].owner.Get<Collider>()!;
            // Lost health is asked first and hides a change of status, so a gong that is damaged
            // answers "hurt" and never "rings". Without a damage system the last comparison is
            // between nulls, which is false.
            return (shape.bounds.middle, () => prop.hp < prop.maxHp || part.currentStatusHp < status.statusHp || works?.CurrentHp < works?.MaxHP ? "hurt"
                : part.CurrentPartStatus != status ? part.CurrentPartStatus.key! : "");
        };
    }
}
