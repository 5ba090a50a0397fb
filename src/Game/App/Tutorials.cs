namespace Streetlore;

/// <summary>Shows a player around, step by step.</summary>
public sealed class TutorialUI : BaseUI<TutorialUI>;
