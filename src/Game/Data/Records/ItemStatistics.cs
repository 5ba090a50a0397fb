/*
 * Carries an item's world count and its first player, as id and as record.
 */
namespace Streetlore;

public sealed class mItemStatistics : mRecord<mItemStatistics>
{
    public string? _id;
    public string? lastReceived;
    public int worldCount;
    public string? firstPlayerID;
    public mPlayer firstPlayer = null!;
}
