/*
 * Keeps a mind's set of noticed enemies and picks its main target from it. UpdateTargetInVisible
 * drops the dead and released and adds living enemies in reach; SelectMainTargetFromAllVisible
 * then compares hate level first and distance second. Both work on fields of the cMind and do
 * nothing when it has no cUnit, so the update should run before the choice.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What every fighting mind notices, and whom it picks.</summary>
public static class UnitBehaviour
{
    /// <summary>Who has been noticed once is kept in mind until the end.</summary>
    public static void UpdateTargetInVisible(cMind mind)
    {
        if (mind.AccessComponent<cUnit>() is not { } own) return;
        mind.allVisibleEnemy.RemoveWhere(static enemy => enemy.Released || !enemy.IsAlive);
        foreach (var unit in Pool.Each<cUnit>())
        {
            var isEnemy = unit.IsAlive && (unit.hurtAble.belongToGroupLayer & mind.enemyLayer) != 0;
            // The distance counts for entering the set, not for staying: an enemy that walks out
            // of searchDistance remains in it.
            if (isEnemy && Vector3.Distance(unit.position, own.position) < mind.searchDistance) mind.allVisibleEnemy.Add(unit);
        }
    }

    /// <summary>The nearest of those who are hated most.</summary>
    /// <returns>Whether it is somebody new.</returns>
    public static bool SelectMainTargetFromAllVisible(cMind mind)
    {
        if (mind.allVisibleEnemy.Count == 0 || mind.AccessComponent<cUnit>() is not { } own) return false;
        var most = 0;
        foreach (var enemy in mind.allVisibleEnemy) most = Math.Max(most, enemy.hurtAble.hateLevel);
        if (mind.currentMainTarget is { } last && (last.Released || !last.IsAlive)) mind.currentMainTarget = null;
        var nearest = 999999f;
        if (mind.currentMainTarget is { } current)
        {
            // A living target that is already among the most hated is kept, even when an equally
            // hated one stands nearer, so the mind does not waver between them.
            if (current.hurtAble.hateLevel == most) return false;
            nearest = Vector3.Distance(own.position, current.position);
        }
        var found = false;
        foreach (var enemy in mind.allVisibleEnemy)
        {
            if (enemy == mind.currentMainTarget || enemy.hurtAble.hateLevel < most) continue;
            var apart = Vector3.Distance(own.position, enemy.position);
            if (apart >= nearest) continue;
            mind.currentMainTarget = enemy;
            nearest = apart;
            found = true;
        }
        return found;
    }
}
