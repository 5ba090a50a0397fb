/*
 * Wakes groups of monsters one after another. The setup system creates the shared component with
 * one time and one empty list per wave, and whoever owns the sleepers must put them into those
 * lists. The control system then advances the clock and wakes at most one wave per run.
 */
namespace Streetlore;

/// <summary>Monsters that sleep until their time has come and those before them are calm.</summary>
public sealed class cBattleWave : ECS_SingleComponent<cBattleWave>
{
    public Dictionary<int, List<ISleeper>> monsterInTimeWave = [];
    public List<int> waveTime = [];
    public float waveTimeCount;
    public int maxWave, nextTargetWave;
}

/// <summary>One that a wave wakes.</summary>
public interface ISleeper
{
    bool IsAlive { get; }
    void WakeUp();
}

public sealed class sSetupBattleWave : ECS_Systems
{
    public override void Excute()
    {
        var own = Pool.AddEntity("WaveComponent").AddComponent<cBattleWave>();
        own.waveTimeCount = own.maxWave = own.nextTargetWave = 0;
        own.monsterInTimeWave = [];
        own.waveTime = [];
        // Without wave data maxWave stays 0, which makes the control system return at once.
        if (mAdventureData.CurrentAdventureData?.data is not { monsterPerformInWave: true, wavesInfo: { } waves }) return;
        own.maxWave = waves.Count;
        foreach (var (i, wave) in waves.Index())
        {
            own.waveTime.Add(wave.waveTime);
            own.monsterInTimeWave[i] = [];
        }
    }
}

public sealed class sBattleWaveControl : ECS_Systems
{
    public override void Excute()
    {
        if (!cBattleWave.HasInstance || cBattleWave.Instance is not { } own || own.nextTargetWave >= own.maxWave) return;
        own.waveTimeCount += GameDefine.logicTime;
        if (own.waveTimeCount < own.waveTime[own.nextTargetWave]) return;
        // The clock runs on while survivors hold a wave back, so an overdue wave wakes on the
        // first run after the last of them is gone.
        if (own.nextTargetWave > 0 && own.monsterInTimeWave[own.nextTargetWave - 1].Exists(monster => monster.IsAlive)) return;
        WakeUpWaveMonster(own.monsterInTimeWave[own.nextTargetWave]);
        own.nextTargetWave++;
    }

    public static void WakeUpWaveMonster(List<ISleeper> monsters) { foreach (var monster in monsters) monster.WakeUp(); }
}
