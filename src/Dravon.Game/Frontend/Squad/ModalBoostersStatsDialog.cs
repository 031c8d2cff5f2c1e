using SourceType = Dravon.Cards.EquippedBuff.SourceType;

namespace Dravon;

/// <summary>What skills, stars and golden seats add to each member of a bank, and to all of them together.</summary>
public sealed class ModalBoostersStatsDialog : ModalDialogBase
{
    const SourceType Boosted =
        SourceType.HeroAttribute | SourceType.GeneralSkill | SourceType.SquadPassiveSkill | SourceType.BarrackSkill;

    /// <summary>The dice for buffs that work by chance: the boosted figure counts none of them.</summary>
    const float AnyThrow = -1, FailedThrow = 999;

    static readonly DamageElement[] Colours =
        [DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE, DamageElement.PURPLE, DamageElement.YELLOW];

    SquadPanel[] squadPanels = [];
    List<MetaCard> members = [];
    int goldCount;

    static BuffManager Buffs => BuffManager.Instance;

    public static ModalBoostersStatsDialog? FetchDialog() =>
        Fetch<ModalBoostersStatsDialog>("UIRoot:BoostersStatsDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <inheritdoc cref="InvokeDialog"/>
    public static void InvokeAsync(List<MetaCard> members, int goldCount) =>
        InvokeWhenLoaded("MissionDialogs", FetchDialog, dialog => dialog.Alive?.InvokeDialog(members, goldCount));

    /// <param name="value">With the bonus.</param>
    public static string GetValueText(int value, int delta) =>
        MenuMode_Helpers.FormatNumber(value - delta) + delta switch
        {
            0 => "",
            > 0 => $" <#9BDF12>+{MenuMode_Helpers.FormatNumber(delta)}",
            < 0 => $" <#C0F13E>{MenuMode_Helpers.FormatNumber(delta)}",
        };

    /// <param name="goldCount">So many of the first members have golden seats.</param>
    public void InvokeDialog(List<MetaCard> members, int goldCount)
    {
        if (IsUp)
            return;

        (this.members, this.goldCount) = (members, goldCount);
        Populate();
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        squadPanels = [.. Enumerable.Range(0, SquadManager.CardsPerBank)
            .Select(index => new SquadPanel(Host.Need<UIElement>($"Grid: Squad {index}")))];
    }

    protected override void OnStep()
    {
        base.OnStep();
        foreach (var panel in squadPanels)
            panel.Update();
    }

    /// <summary>A promotion may end, and with it the boosts of a rank come.</summary>
    protected override void OnCardsChanged()
    {
        members = [.. members.Select(member => ProfileManager.Instance.FindCard(member.IID)).OfType<MetaCard>()];
        Populate();
    }

    protected override void OnShutDown()
    {
        Array.ForEach(squadPanels, panel => panel.CleanUp());
    }

    static string Total(IEnumerable<Figure> figures) =>
        figures.Aggregate(default(Figure), (sum, one) => new(sum.Plain + one.Plain, sum.Boosted + one.Boosted)).Text;

    static Member Measure(MetaCard card, bool golden)
    {
        var (boosts, colour) = (
            MetaConstsManager.MetaConsts.SeatBoosts(golden), MenuMode_Helpers.GetWeaponDamageType(card.Weapon));
        var step = CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card.FID)!;

        var receiver = DefenceFigures.Target(colour);
        var health = new Figure(Health(1, SourceType.HeroAttribute), Health(boosts.Health, Boosted));
        SquadController.Instance.SquadActiveOverride = card.IID;
        var attack = new Figure(
            Attack(1, SourceType.HeroAttribute, "", AnyThrow),
            Attack(boosts.Attack, Boosted, SquadManager.Instance.SquadIDBuffString, FailedThrow));
        return new(card, colour, health, attack);

        int Health(float factor, SourceType sources) => (int)Buffs.ModifyStat(
            step.GetHP(card, step.Base) * factor, BuffManager.SquadHPHash, receiver, sources: sources);

        int Attack(float factor, SourceType sources, string squadModifiers, float random)
        {
            var attacker = new DamageAttacker();
            attacker.SetOwner(DamageHandlerBase.Owner.Player);
            var modifiers = Buffs.ModifyDamageString("", BuffManager.SquadAttackHash, attacker, sources: sources);
            attacker.ParseAttacker(colour, step.GetATK(card, step.Base) * factor, modifiers + squadModifiers);
            attacker.ParseConditionStrings();
            attacker.UpdateConditions(shotNumber: 0, Vector3.Zero, step.Rank, step.RarityInt, random);
            return (int)attacker.ApplyToReceiver(receiver);
        }
    }

    void Populate()
    {
        SquadSkillManager.Instance.EquipSquadSkills(members);
        Buffs.EquipLevelBuffs(members, forceAlive: true);
        SquadManager.Instance.BuildSquadDeck(members, goldCount);

        var figures =
            members.Take(squadPanels.Length).Select((card, index) => Measure(card, index < goldCount)).ToList();
        SquadController.Instance.SquadActiveOverride = new(0);
        Buffs.RefreshFrontendBuffs(); // the page behind goes on showing figures, and takes them without a raid's buffs
        foreach (var (index, panel) in squadPanels.Index())
            panel.Show(figures.ElementAtOrDefault(index));

        var totals = Host.Need("Grid: Stats");
        totals.Need<UITextBlock>("TextBlock: HP").Text = Total(figures.Select(member => member.HP));
        foreach (var colour in Colours)
        {
            totals.Need<UITextBlock>($"TextBlock: ATK {colour.ColourWord}").Text =
                Total(figures.Where(member => member.Colour == colour).Select(member => member.ATK));
        }
    }

    /// <param name="Plain">With the captain's skills only.</param>
    readonly record struct Figure(int Plain, int Boosted)
    {
        public string Text => GetValueText(Boosted, Boosted - Plain);
    }

    sealed record Member(MetaCard Card, DamageElement Colour, Figure HP, Figure ATK);

    sealed class SquadPanel
    {
        readonly UIElement ui;
        readonly XUIMiniSquadCard miniCard = new();
        readonly UITextBlock uiTextBlockSkill;
        readonly UIScrollViewer uiScrollViewerSkill;
        bool autoScrollDir;

        public SquadPanel(UIElement root)
        {
            ui = root;
            miniCard.Bind(root.Host.Need("UI Small Squad Card"));
            uiTextBlockSkill = root.Host.Need<UITextBlock>("TextBlock: Skill");
            uiScrollViewerSkill = root.Host.Need<UIScrollViewer>("ScrollViewer: Skill");
        }

        /// <param name="member">Null takes the panel away.</param>
        public void Show(Member? member)
        {
            ui.SetShown(member != null);
            if (member == null)
                return;

            miniCard.Populate(member.Card);
            ui.Host.Need<UITextBlock>("TextBlock: HP").Text = member.HP.Text;
            ui.Host.Need<UITextBlock>("TextBlock: ATK").Text = member.ATK.Text;
            MenuMode_Helpers.GetDamageSpriteAndColour(member.Colour, out var sprite, out _);
            ui.Host.Need<UIImage>("Image: ATK").AtlasSprite = sprite;
            uiTextBlockSkill.Text = Describe(member.Card);
        }

        public void Update() =>
            autoScrollDir = XUIFullScreenCard.AutoScrollPanel(uiTextBlockSkill, uiScrollViewerSkill, 5, autoScrollDir);

        public void CleanUp() => miniCard.CleanUp();

        static string Describe(MetaCard card)
        {
            var stars = Enumerable.Range(0, card.BuffCount)
                .Select(index => card.Buff(index))
                .Where(buff => !string.IsNullOrEmpty(buff))
                .Select(buff => "\n" + TextManager.Msg($"BUFFDESC_{buff}"));
            var text = XUIFullScreenCard.SkillText(card.Skill) + string.Concat(stars);
            return text.Length > 0 ? text : TextManager.Msg("BOOSTERSSTATS_Member_NoSkills");
        }
    }
}
