/*
 * Adds to PickingItem the small records for its attributes and for how it is thrown, shot and
 * charged; an item blueprint refers to several of them and leaves out those it does not need.
 */
namespace Streetlore;

// The values of an item as its designers write them, before a server hands them out.
partial class PickingItem
{
    [Record]
    public sealed class KeyAttribute
    {
        public string field = "";
        public int value;
    }

    [Record]
    public sealed class BasicProperties
    {
        public int sizeX, sizeY, sizeZ, implus, smell, lovely, delicious, electric, magic, cold, heat, water, fire, wind;
        public bool crashOnThrowHit;
        public int crashProbability;
    }

    [Record]
    public sealed class ThrowProperties
    {
        public int weight;
        public float throwSpeed, throwSpeedInc, flyTime, flyTimeInc;
    }

    [Record]
    public sealed class ShootProperties
    {
        public string shootProjectTileAddress = "";
        public float bulletSpeed, bulletSpeedInc, bulletTime, bulletTimeInc;
    }

    [Record]
    public sealed class PowerProperties
    {
        public int maxPowerLevel = 1;
        /// <summary>
        /// A power block in which nothing is set still has usable numbers: 1 level, effect 0.1,
        /// speed 500. The numbers for throwing and shooting start at 0.
        /// </summary>
        public float powerLevelEffect = 0.1f, powerStorageSpeed = 500, powerStorageLevelAcceleration = 0.2f;
        public string powerStorePresent = "";
    }
}
