namespace Streetlore;

/// <summary>Holds what talks to the store: made when someone first buys, and gone with the player who did.</summary>
public sealed class IapManager : Behaviour
{
    static IapManager? _Instance;

    public Purchases purchases => owner.Get<Purchases>()!;
    public PurchasesListener purchasesListener => owner.Get<PurchasesListener>()!;

    public static bool HasInstance => _Instance.IsAlive();
    public static IapManager Instance => HasInstance ? _Instance! : _Instance = Content.Current["IapManager"].Make<IapManager>();

    protected override void Created()
    {
        owner.survivesScenes = true;                        // one may go on playing and pay later
        ViewModel.Instance.SignedOut += Destroy;
    }

    protected override void Destroyed() { if (ViewModel.Here is { } model) model.SignedOut -= Destroy; }

    public static void Destroy()
    {
        _Instance?.owner.Destroy();
        _Instance = null;
    }
}
