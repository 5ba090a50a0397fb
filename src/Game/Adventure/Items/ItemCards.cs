/*
 * Makes the cards that stand for items, in the world or on a screen, and fills in their faces.
 * CardFactory wraps each order in a CardResourceHandle, which starts the load and finishes the
 * card once its scene has been made. A world card gets a cAttractCard entity and is sent off
 * through BurstOutCard, which in the end brings the item to the player; a screen card is only
 * placed and sized. Both get their pictures and texts from the item's blueprint through
 * RectCardComponents.
 */
using System.Numerics;

namespace Streetlore;

public sealed class cAttractCard : ECS_Component
{
    public SceneObject? Root;

    /// <summary>
    /// The entity owns the card's scene object, so releasing it takes the card away too, unless the
    /// card has already destroyed itself on arrival.
    /// </summary>
    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (Root.IsAlive()) Root.Destroy();
    }
}

/// <summary>Makes cards of items: such that fly to the player, and such that lie on a screen.</summary>
public static class CardFactory
{
    /// <summary>
    /// The height of 1 is not read for a world card.
    /// </summary>
    public static void CreateCardWorld(string itemName, Vector3 position, int amount)
        => new CardResourceHandle(itemName, position, null, 1, amount).LoadWorldCard();

    /// <param name="height">In units of the parent's canvas.</param>
    public static void CreateCardRect(string itemName, SceneObject parent, float height)
        => new CardResourceHandle(itemName, default, parent, height).LoadRectCard();

    public sealed record CardResourceHandle(string _itemName, Vector3 _dropPos, SceneObject? _parent, float _height, int _amount = 1)
    {
        public void LoadWorldCard() => Scenes.Instantiate("Card_World").Completed += load =>
        {
            if (load.made is not { } card) return;
            Pool.AddEntity("DropCard").AddComponent<cAttractCard>().Root = card;
            // Must come before Setup, which takes the card's present place as the start of its
            // leap.
            card.worldPosition = _dropPos;
            card.Get<BurstOutCard>()?.Setup(_itemName, _amount);
            Show(card.Get<WorldCardElements>()?.rectCard);
        };

        public void LoadRectCard() => Scenes.Instantiate("Card_Rect", _parent).Completed += load =>
        {
            if (load.made is not { } card) return;
            (card.position, card.scale) = (default, new(_height));
            Show(card.Get<RectCardComponents>());
        };

        void Show(RectCardComponents? face)
        {
            // An unknown name leaves the face as the scene made it and writes a warning; the card
            // itself stays.
            if (DataCollection.GetItemBlueprint(_itemName) is { } blueprint) face?.Setup(blueprint);
            else Log.Warn($"There is no item \"{_itemName}\" to make a card of.");
        }
    }
}

public sealed class WorldCardElements : Behaviour { public RectCardComponents rectCard = null!; }

/// <summary>The face of a card.</summary>
public sealed class RectCardComponents : Behaviour
{
    const float MostTilt = 30;

    public Image itemImage = null!, memoryImage = null!, shadowImage = null!, backgroundImage = null!, rarityImage = null!;
    public Text itemNumber = null!, itemName = null!;

    public void Setup(mItemBlueprint blueprint)
    {
        var isMemory = blueprint.type == Item.Type.Memory;
        // Both "-1" and a missing number leave the field blank.
        itemNumber.text = blueprint.cardNumber == "-1" ? "" : blueprint.cardNumber ?? "";
        itemName.text = blueprint.displayName.GetValue();
        shadowImage.owner.SetActive(blueprint.cardRarity >= Item.CardRarity.S);
        backgroundImage.picture = blueprint.cardRarity.GetCardBackgroundImage();
        rarityImage.picture = blueprint.cardRarity.GetCardRarityIcon();
        // Only one of the two pictures is shown, and only that one is given the item's image
        // below.
        itemImage.owner.SetActive(!isMemory);
        memoryImage.owner.SetActive(isMemory);
        (isMemory ? memoryImage : itemImage).owner.GetOrAdd<CustomRawImage>().SetItemImage(blueprint);
        if (owner.rect is not null) owner.angles = new(0, 0, Chance.Range(-MostTilt, MostTilt));
    }
}
