namespace Dravon;

/// <summary>One member's place in the HUD's panel: card, skill button, and the arrow for its colour.</summary>
public sealed class SquadSlot
{
    const float Dimmed = 0.5f, ReadyLight = 0.3f;
    const int NeutralFactor = 100;

    /// <summary>What a card shows as the full health of a member who has none.</summary>
    const float NoHealthMax = 999;

    /// <summary>Brighter than any element's colour is while its skill loads.</summary>
    static readonly Colour NoElement = Colour.FromBytes(226, 236, 246);

    readonly int index;
    readonly UIGrid uiGridSkill;
    readonly UIImage uiImageSkillButtonBG, uiImageSkillIcon, uiImageSkillBar, uiImageBoost;
    readonly TimelineController timelineBoost;
    float shownMax, shownCurr, oldSkillBarPos;

    public SquadSlot(SceneObject hud, int index)
    {
        var n = index + 1;
        this.index = index;
        uiGridSkill = hud.Need<UIGrid>($"Grid:PlayerSlot_{n}");
        uiImageSkillButtonBG = hud.Need<UIImage>($"Image:Button_SB{n}");
        uiImageSkillIcon = hud.Need<UIImage>($"Image:Icon_SB{n}");
        uiImageSkillBar = hud.Need<UIImage>($"Image:Bar_SB{n}");
        uiImageBoost = hud.Need<UIImage>($"Image:Boost_{n}");
        timelineBoost = uiGridSkill.Host.Need<TimelineController>("ArrowTimeline");

        var skillButton = hud.Need<UIButton>($"Button:SB{n}");
        skillButton.UserData = index;
        SkillButton.Bind(skillButton, null, XUIButton.StateType.AnimateBorderColours);
        Card.Bind(hud.Need($"Grid:Card_{n}").Need("UI Small Squad Card"), true);
        Card.GetButton().Alive?.UserData = index;
    }

    public XUIMiniSquadCard Card { get; } = new();

    public XUIButton SkillButton { get; } = new();

    public bool IsAlive => SquadController.Instance.IsSquadIndexAlive(index);

    public bool IsActive => index == SquadController.Instance.SquadIndexActive();

    /// <summary>A skill that works by itself has no button.</summary>
    public bool HasSkillButton => Skill is { Def.TriggerCondition: "" };

    public bool SkillStrikes => Skill is { Def.AttackScale: > 0 };

    /// <summary>Null if the member has none, or only one that is always at work.</summary>
    EquippedSkill? Skill =>
        SquadSkillManager.Instance.GetEquippedSkill(index) is { Def.Tense: var tense } skill
        && (tense.StartsWith("active", StringComparison.Ordinal) || tense == "area")
            ? skill
            : null;

    /// <param name="member">Null if the squad is smaller.</param>
    /// <param name="lowered">The outer slots of a wide panel hang lower.</param>
    public void Start(MetaCard? member, bool lowered, bool skillsAllowed)
    {
        uiGridSkill.SetShown(member != null);
        uiGridSkill.Margin = new Thickness(0, 0, lowered ? 32 : 0, 0);
        if (member != null)
            Card.PopulateFromMetaID(member.IID);
        Card.HideNew(); // the arrow for its colour stands there
        shownMax = shownCurr = oldSkillBarPos = -1;

        var skill = skillsAllowed && HasSkillButton ? Skill : null;
        uiImageSkillIcon.SetDrawn(skill != null);
        SkillButton.GetUIButton().Alive?.SetDrawn(skill != null);
        SkillButton.EnableButton(skill != null);
        if (skill == null)
        {
            uiImageSkillBar.FillAmount = 0;
            return;
        }

        SkillButton.InstallEventHandlers();
        var look = skill.Def.EffectName != "" ? skill.Def.EffectName : skill.Def.IconRef;
        uiImageSkillIcon.ImageMaterial = GameResourceHolder.Instance.Alive?.GetReferencedSpecialAttackMaterial(look);
        SetSkillColour(skill, ready: true);
    }

    public void Update()
    {
        timelineBoost.GetTimeModifierComponent().TimeScale = HUD_UI2D.RealSpeed;
        var alive = IsAlive;
        if (Skill is { } skill)
            UpdateSkill(skill, alive);
        if (!alive && timelineBoost.ActiveRange?.Identifier != "Empty")
            timelineBoost.PlayRange("Empty", forceUpdate: true);

        var health = alive ? SquadController.Instance.GetSquadController(index).Alive?.HealthComponent : null;
        var (max, current) = health != null ? (health.MaxHealth, health.GetHealth()) : (NoHealthMax, 0);
        if (max == shownMax && current == shownCurr)
            return;

        (shownMax, shownCurr) = (max, current);
        Card.ShowHP(current, max);
    }

    /// <summary>Says on the card why it cannot be chosen, if so.</summary>
    public void UpdateInUse(bool swapDisabled)
    {
        var inUse = IsActive;
        var barred = !inUse && (swapDisabled || !IsAlive);
        if (inUse)
            Card.ShowImageText(TextManager.Msg("MINISQUADCARD_Mystery_InUse"));
        else if (barred)
            Card.ShowImageText(TextManager.Msg($"MINISQUADCARD_Mystery_{(IsAlive ? "Disabled" : "Dead")}"));
        else
            Card.HideImageText();

        Card.SetGreyedOut(barred);
        Card.SetCardImageAlpha(inUse || barred ? Dimmed : 1);
        if (barred)
            SkillButton.DisableButton();
    }

    /// <param name="factors">What each colour does to the target, in per cent; empty for no arrows.</param>
    public void ShowBoost(ReadOnlySpan<int> factors)
    {
        var colour = (int)Card.GetAttackColour();
        var factor = IsAlive && colour >= 0 && colour < factors.Length ? factors[colour] : NeutralFactor;
        timelineBoost.PlayRange(
            factor switch { > NeutralFactor => "UP", < NeutralFactor => "Down", _ => "Empty" }, forceUpdate: true);
        uiImageBoost.SetDrawn(false);
    }

    static (float Fill, bool Disabled) Charge(EquippedSkill skill) => skill switch
    {
        { Def.Tense: "activeSwitch" } => (skill.DurationTimer > 0 ? Left(skill) : 0, skill.SwitchActive),
        { Def.TriggerCondition: not "" } => (0, true),
        { DurationTimer: > 0 } => (Left(skill), false),
        { HasUsesLeft: false } => (0, true),
        { CooldownTimer: > 0 } => (1 - skill.CooldownTimer / skill.Def.Cooldown, true),
        _ => (1, false),
    };

    static float Left(EquippedSkill skill) => skill.DurationTimer / skill.Def.Duration;

    void UpdateSkill(EquippedSkill skill, bool alive)
    {
        var (fill, disabled) = alive ? Charge(skill) : (0, true);
        if (MathF.Abs(fill - oldSkillBarPos) > 0.001f)
            (uiImageSkillBar.FillAmount, uiImageSkillButtonBG.FillAmount, oldSkillBarPos) = (fill, 1 - fill, fill);

        var ready = !disabled && SquadSkillManager.Instance.CanActivateSkillButton(index);
        SkillButton.EnableButton(ready);
        uiImageSkillIcon.VertexColour = Colour.White.WithAlpha(ready ? 1 : Dimmed);
        SetSkillColour(skill, ready);
    }

    /// <summary>Ready it is lighter than while it loads, also for who sees red as brown.</summary>
    void SetSkillColour(EquippedSkill skill, bool ready)
    {
        var colour = ElementColour(skill);
        uiImageSkillBar.VertexColour = ready ? Colour.Lerp(colour, Colour.White, ReadyLight) : colour.WithAlpha(Dimmed);
    }

    static Colour ElementColour(EquippedSkill skill) => skill.Def.DamageElement switch
    {
        "RED" => MenuMode_Helpers.ColourElementRed,
        "GREEN" => MenuMode_Helpers.ColourElementGreen,
        "BLUE" => MenuMode_Helpers.ColourElementBlue,
        "PURPLE" => MenuMode_Helpers.ColourElementPurple,
        "YELLOW" => MenuMode_Helpers.ColourElementYellow,
        _ => NoElement,
    };
}
