/*
 * Turns the camera without end and hangs a pop-up with two answers on the button ask and one with
 * a single answer on tell.
 */
namespace Streetlore.Gallery;

/// <summary>Keeps the scene of its name: the eye turns all the time, except while somebody has to answer.</summary>
sealed class Notices : VogECS_Core
{
    protected override void FirstFrame()
    {
        On("ask", center => center.PopUp("The cart is leaving", "Noodles first, or the lantern?", "The lantern", "Noodles", null, null));
        On("tell", center => center.PopUp("Mind the tree", "It has been standing there all morning.", "I see", null));
        CoreStart();
    }

    /// <summary>
    /// PopUpCenter.Instance is read inside the click handler, so it is looked up at the press and
    /// not in the first frame.
    /// </summary>
    static void On(string button, Action<PopUpCenter> ask)
        => Canvas.Main!.owner.Find(button)!.AddAndGetComponent<Button>().onClick.Add(() => ask(PopUpCenter.Instance));

    public override void SetFpsSystem()
    {
        base.SetFpsSystem();
        FpsSystem.AddSystem<sLookAround>();
    }

    sealed class sLookAround : ECS_Systems
    {
        /// <summary>
        /// Multiplying by delta keeps the turn at 24 a second, whatever the frame rate.
        /// </summary>
        public override void Excute() => MainCamera.Instance.owner.angles += new System.Numerics.Vector3(0, 24 * Host.Current.delta, 0);
    }
}
