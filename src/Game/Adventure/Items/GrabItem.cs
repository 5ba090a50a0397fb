namespace Streetlore;

/// <summary>A thing that can be taken by the hand where it stands, and what it is like.</summary>
public sealed class GrabItem : Behaviour
{
    [Record]
    public sealed class GrabItemData
    {
        public string attribute = "";
        public int value;
    }

    public bool grabing;
    public GrabItemData grabItemData = new();
}

public sealed class cGrabItem : ECS_Component { public GrabItem? theGrabItem; }
