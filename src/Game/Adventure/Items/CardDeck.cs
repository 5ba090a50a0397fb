namespace Streetlore;

// The cards of the first rules, in which one played from a deck. Items have taken their place: nobody deals these any more.

public sealed class tempCardInfo(int cardId) { public int cardId { get; } = cardId; }

public sealed class cCard_Old : ECS_Component
{
    public int cardID;
    public string cardName = "", description = "";
    public int rare;
    public string image = "", equipOnGunPresent = "", projectilePresent = "", hitOnTargetEffect = "";
    public int cardRemainAmount, cardMaxAmount, atk, value2;
}

public sealed class cCardDeck : ECS_SingleComponent<cCardDeck>
{
    public List<cCard_Old> deck = [];
    public Dictionary<int, cCard_Old> deckCardDict = [];
}

public sealed class cCardInventory : ECS_Component { public List<cCard_Old> cardList = []; }

public sealed class flagSwitchCard : ECS_Signal
{
    public int DeckId;
    public cCard_Old? CardOld;
}

/// <summary>Cards of the deck are neither switched nor used up: both are here for scenes that still name them.</summary>
public sealed class sSwitchCard : ECS_Systems { public override void Excute() { } }
public sealed class sConsumeCard : ECS_Systems { public override void Excute() { } }

/// <summary>Lays a card on a screen, to see how its face looks there.</summary>
public sealed class TestCreateCard : Behaviour
{
    const float Size = 200;
    public SceneObject parentRect = null!;
    protected override void FirstFrame() => CardFactory.CreateCardRect("a", parentRect, Size);
}
