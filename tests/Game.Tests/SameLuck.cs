using NUnit.Framework.Interfaces;

[assembly: Streetlore.Tests.SameLuck]

namespace Streetlore.Tests;

/// <summary>The dice of a test fall alike in every run, so that no fight is lost by chance. STREETLORE_LUCK=7 throws others.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class SameLuckAttribute : TestActionAttribute
{
    internal static readonly int Luck = int.TryParse(Environment.GetEnvironmentVariable("STREETLORE_LUCK"), out var luck) ? luck : 4;

    public override ActionTargets Targets => ActionTargets.Test;
    public override void BeforeTest(ITest test) => Chance.source = new(Luck);
}
