/*
 * Each MakeDecision message lets the boss tell its mind one word of the current combo, which a
 * change of status can wait for. Setup turns both sets of combos into weighted lists, and Choose
 * draws from the list of the current phase. When health falls to the threshold, one decision goes
 * to announcing PhaseTwo and switching lists.
 */
namespace Streetlore;

/// <summary>Plays combos: some words to its mind, one after the other. Half calmed, it goes on to others.</summary>
public sealed class HalloweenPK : MonsterCore
{
    [Record]
    public sealed class Combo
    {
        /// <summary>How often it comes, beside the others.</summary>
        public int Chance = 1;
        public List<string> AttackMsgs = [];
        int _currentIndex;

        public void Init() => _currentIndex = 0;
        public bool IsFinished => _currentIndex >= AttackMsgs.Count;
        public string GetNextAction() => AttackMsgs[_currentIndex++];
    }

    public float HpPercToPhaseTwo = 0.5f;
    public List<Combo> Combos = [], Combos_2 = [];

    int _currentComboIndex = -1;
    bool _isPhaseTwo;
    List<Combo> _ComboWithChance = [], _ComboWithChance_2 = [];

    List<Combo> Current => _isPhaseTwo ? _ComboWithChance_2 : _ComboWithChance;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        Hear(("MakeDecision", MakeDecision));
        // Repeating a combo by its Chance makes a uniform index a weighted draw: chances 1 and 3
        // give four entries, three of them the second combo.
        static IEnumerable<Combo> Often(Combo combo) => Enumerable.Repeat(combo, Math.Max(0, combo.Chance));
        static List<Combo> Weigh(List<Combo> combos) => [.. combos.Where(combo => combo.AttackMsgs.Count > 0).SelectMany(Often)];
        _ComboWithChance = Weigh(Combos);
        _ComboWithChance_2 = Weigh(Combos_2);
        _isPhaseTwo = false;
        Choose();
    }

    void Choose()
    {
        if (Current.Count == 0) return;
        _currentComboIndex = Chance.Next(Current.Count);
        Current[_currentComboIndex].Init();
    }

    void MakeDecision()
    {
        var health = unit!.hurtAble;
        if (!_isPhaseTwo && HpPercToPhaseTwo >= health.hp / (float)health.maxHp)
        {
            _isPhaseTwo = true;
            Tell("PhaseTwo");
            Choose();
            // The mind keeps only the last word told, so an attack told now would overwrite
            // PhaseTwo.
            return;
        }
        if (Current.Count == 0) return;
        if (Current[_currentComboIndex].IsFinished) Choose();
        Tell(Current[_currentComboIndex].GetNextAction());
    }
}
