namespace Streetlore.Benchmark;

static class Entities
{
    sealed class cLeaf : ECS_Component { public float height, speed = 1; }

    static void Fall(cLeaf leaf) => leaf.height -= leaf.speed * GameDefine.logicTime;

    sealed class sFall : ECS_Systems
    {
        public override void Excute() { foreach (var leaf in Pool.Each<cLeaf>()) Fall(leaf); }
    }

    static void Walk(cLeaf[] leaves) { foreach (var leaf in leaves) Fall(leaf); }

    /// <summary>What a system takes for all its components, and a loop over an array of the same ones.</summary>
    public static double Walking()
    {
        Pool.CleanAll();
        for (var i = 0; i < 10_000; i++) Pool.AddEntity("leaf").AddComponent<cLeaf>();
        var fall = new sFall();
        var plain = Pool.GetAccessComponentList<cLeaf>().ToArray();
        var ratios = new double[9];                         // the machine has other things to do: the middle of several
        for (var i = 0; i < ratios.Length; i++)
            ratios[i] = Clock.Of(fall.Excute, 1000) / Clock.Of(() => Walk(plain), 1000);
        Array.Sort(ratios);
        Pool.CleanAll();
        return ratios[ratios.Length / 2];
    }

    public static double Signals() => Clock.Garbage(static () =>
    {
        for (var i = 0; i < 20; i++) Pool.AddEntity("signal").AddComponent<cLeaf>().speed = i;
        Pool.ReleaseAllEntityWithComponent<cLeaf>();
    });
}
