/*
 * Keeps the player's health and hunger while an adventure runs. sSetupPlayer builds the player
 * entity from the values in ViewModel, and has to run before blows or meals are handled, since
 * their systems read cPlayer.Instance unchecked. Blows and meals arrive as signals in the pool:
 * sPlayerLostHealthPoint and sRestorePlayer apply them to the cHurtAble of the player's unit and
 * then update the bars and raise events. Hunger falls with logic time in sHungryDecrease, which
 * also derives the hunger status from it.
 */
namespace Streetlore;

/// <summary>The player of an adventure: health like everyone, and hunger besides.</summary>
public sealed class cPlayer : ECS_SingleComponent<cPlayer>
{
    public PlayerInAdventure? CharacterController;
    /// <summary>
    /// Health is not in cPlayer itself but in this unit's hurtAble.
    /// </summary>
    public cUnit unit = null!;
    public int HungryPoint, MaxHungryPoint;
    public PlayerStatus.hungry CurrentHungryStatus;
    /// <summary>
    /// Not a point in time, but the seconds gathered since hunger last fell.
    /// </summary>
    public float LastHungryReduceTime;
    public Sound? hurtSoundClip;
    /// <summary>Without health. The player has been told so, and further blows change nothing.</summary>
    public bool isDown;
    /// <summary>The goal is reached. Whoever looks around before leaving is hurt no more, and keeps what they have won.</summary>
    public bool hasWon;
}

/// <summary>The player's body in the scene.</summary>
public sealed class PlayerInAdventure : SingletonBehaviour<PlayerInAdventure>
{
    /// <summary>Where the hand holds things, and where shots begin.</summary>
    public SceneObject pickUpContainer = null!, shootFromPoint = null!;
}

public sealed class flagPlayerGetHurt : ECS_Signal
{
    public int damage;

    /// <summary>Whoever reads or decides something is not hurt by what still flies or falls, neither now nor afterwards.</summary>
    public static void Raise(int damage)
    {
        if (!PlayTime.isPaused && !OverPlay.isRead) Pool.AddEntity("HurtSignal").AddComponent<flagPlayerGetHurt>().damage = damage;
    }
}

public sealed class flagRestorePlayer : ECS_Signal { public int restoreHP, restoreEnergy, restoreHungry; }

public sealed class sSetupPlayer : ECS_Systems
{
    public override void Excute()
    {
        var body = PlayerInAdventure.Instance;
        var entity = Pool.AddEntity("Player");
        var player = entity.AddComponent<cPlayer>();
        player.CharacterController = body;
        var health = entity.AddComponent<cHurtAble>();
        health.hp = ViewModel.Instance.GetCurrentHp();
        health.maxHp = ViewModel.Instance.GetMaxHp();
        health.hateLevel = health.def = 0;
        health.myGroup = BattleDefine.Group.Player;
        // A mask with the one bit of the player's group set; a group numbered 2 would give 4.
        health.belongToGroupLayer = 1 << (int)BattleDefine.Group.Player;
        health.attributeEffectDamage = [];
        player.HungryPoint = ViewModel.Instance.GetHungryPoint();
        player.MaxHungryPoint = 100;
        // Set without looking at the hunger loaded above: a player who starts at 40 of 100 becomes
        // hungry at the first decrease.
        player.CurrentHungryStatus = PlayerStatus.hungry.full;
        player.LastHungryReduceTime = 0;
        player.isDown = player.hasWon = false;
        var move = entity.AddComponent<cMoveAble>();
        move.avoidControl = body.owner.GetOrAdd<AvoidControl>();
        move.avoidControl.radius = 1.5f;
        var unit = player.unit = entity.AddComponent<cUnit>();
        // Root and transform are both the body in the scene, so moving the body moves the unit.
        unit.root = unit.transform = body.owner;
        unit.lockOffset = new(0, 1.5f, 0);
        unit.hurtAble = health;
        unit.moveAble = move;
        // The player's unit has no actor, mind or attackAble; code that walks through units has to
        // expect null in these.
        unit.actor = null;
        unit.mind = null;
        unit.attackAble = null;
        entity.AddComponent<cItemInventory>().itemDict = [];
        player.hurtSoundClip = null;
        // The sound arrives later. Until then the field stays null and blows are silent, which the
        // check in sPlayerLostHealthPoint allows for.
        Assets.Load<Sound>("PlayerHurtSoundClip").Completed += load => player.hurtSoundClip = ((Loading<Sound>)load).asset;
        AdventurePlayerCameraController.Here?.SetupPlayerLookDownChecking();
    }
}

/// <summary>
/// Reads health again from ViewModel into the existing player and lifts isDown and hasWon, so that
/// blows count again. Hunger and the rest of the entity stay as they are.
/// </summary>
public sealed class sSetupAdventureHerePlayerHealthPoint : ECS_Systems
{
    public override void Excute()
    {
        var health = cPlayer.Instance.unit.hurtAble;
        (health.hp, health.maxHp) = (ViewModel.Instance.GetCurrentHp(), ViewModel.Instance.GetMaxHp());
        cPlayer.Instance.isDown = cPlayer.Instance.hasWon = false;
        EventManager.Raise(EventKeys.HpUpdate, health.hp);
    }
}

public sealed class sPlayerLostHealthPoint : SignalSystem<flagPlayerGetHurt>
{
    protected override void Hear(flagPlayerGetHurt blow)
    {
        var player = cPlayer.Instance;
        if (player.isDown || player.hasWon || AdventureSceneCore.isOnlyWatched) return;
        var health = player.unit.hurtAble;
        // Never below zero: 10 health and a blow of 30 leave 0. It is set before the bar and the
        // event, so that both show the new value.
        health.hp = Math.Max(0, health.hp - blow.damage);
        BattleUI.Here?.UpdateHPBar();
        EventManager.Raise(EventKeys.HpUpdate, health.hp);
        CameraShake.Shake(0.3f, 0.2f);
        BattleUI.Here?.Shake();
        if (player.hurtSoundClip is { } sound) SoundManager.Play2DSound(sound);
        if (health.hp > 0) return;
        // Set at once, so that another blow still waiting is dropped at the top and the death
        // popup is not opened twice.
        player.isDown = true;
        VogECS_Core.CallToPauseGameLogic();
        Hud.Root?.PopupDead();
    }
}

public sealed class sRestorePlayer : ECS_Systems
{
    public override void Excute()
    {
        var meals = Pool.GetAccessComponentList<flagRestorePlayer>();
        // Without this, a heal event with 0 would be raised at each run.
        if (meals.Count == 0) return;
        var player = cPlayer.Instance;
        var (health, total) = (player.unit.hurtAble, 0);
        foreach (var meal in meals)
        {
            // Adds what the meals offer, not what was gained: at 90 of 100, meals of 20 and 5 give
            // a total of 25 while health stops at 100.
            total += meal.restoreHP;
            health.hp = Math.Min(health.maxHp, health.hp + meal.restoreHP);
            player.HungryPoint = Math.Min(player.MaxHungryPoint, player.HungryPoint + meal.restoreHungry);
        }
        EventManager.Raise(EventKeys.OnHeal, total);
        EventManager.Raise(EventKeys.HpUpdate, health.hp);
        BattleUI.Here?.UpdateHPBar();
        BattleUI.Here?.UpdateHungryBar();
        // Released only after the loop has read them; left in the pool, the same meals would heal
        // again at the next run.
        Pool.ReleaseAllEntityWithComponent<flagRestorePlayer>();
    }
}

public sealed class sHungryDecrease : ECS_Systems
{
    const float StepSeconds = 5;

    public override void Excute()
    {
        if (!cPlayer.HasInstance) return;
        var player = cPlayer.Instance;
        player.LastHungryReduceTime += GameDefine.logicTime;
        if (player.LastHungryReduceTime <= StepSeconds) return;
        // Takes off the step and keeps the rest: at 5.1 seconds, 0.1 counts towards the next step,
        // so no time is lost.
        player.LastHungryReduceTime -= StepSeconds;
        player.HungryPoint -= GameDefine.hungryReduceAmountPerSecond;
        // The cast keeps the fraction, which integer division would cut to 0. Of 100 points, 49 is
        // hungry, 24 starving and 4 danger, so the lowest limit has to be tested first.
        var part = player.HungryPoint / (float)player.MaxHungryPoint;
        if (part < 0.05f) ChangeHungryStatus(player, PlayerStatus.hungry.danger);
        else if (part < 0.25f) ChangeHungryStatus(player, PlayerStatus.hungry.starving);
        else if (part < 0.5f) ChangeHungryStatus(player, PlayerStatus.hungry.hungry);
        // Comes after the status is chosen; a value below zero has already counted as danger.
        player.HungryPoint = Math.Max(0, player.HungryPoint);
        BattleUI.Here?.UpdateHungryBar();
    }

    public static void ChangeHungryStatus(cPlayer player, PlayerStatus.hungry newStatus)
    {
        // Alerts only on a change; otherwise the same warning would come back at each five-second
        // step.
        if (player.CurrentHungryStatus == newStatus) return;
        BattleUI.Here?.ChangeHungryStatusAlert((int)newStatus);
        player.CurrentHungryStatus = newStatus;
    }
}

public sealed class sCheckPlayerCameraLookDown : ECS_Systems
{
    public override void Excute() => AdventurePlayerCameraController.Here?.CheckPlayerLookingDown(GameDefine.logicTime);
}

// ---- energy: carried by meals and known by name, but the player has none, so nothing here changes anyone

public sealed class cStreeModePlayer : ECS_Component;

public sealed class sConsumeEnergy : ECS_Systems
{
    public override void Excute() { }
    public static void ChangeEnergyStatus(cPlayer player, PlayerStatus.energy newStatus) { }
}

public sealed class sHungryEffectEnergy : ECS_Systems { public override void Excute() { } }
public sealed class sNativeRestoreEnergy : ECS_Systems { public override void Excute() { } }

/// <summary>Taps on the scene count from now on.</summary>
public sealed class sEnableAdventurePlayerComponentsFunction : ECS_Systems
{
    public override void Excute()
    {
        // Gestures and camera are switched on if they are there; the touch lock is lifted either
        // way.
        cGestureTrace.Here?.isActive = true;
        AdventurePlayerCameraController.Here?.EnableAdventurePlayerCamera();
        AdventureSceneCore.EndDisableTouch();               // the last adventure may have been left in a cut scene
    }
}
