namespace Dravon;

public sealed partial class HUD_UI2D
{
    /// <summary>Above this, a building's buffs forbid swapping.</summary>
    const float SwapDisabledAbove = 50;

    /// <summary>From the middle of the member to the panel beside him.</summary>
    const float BesideMember = 70;

    /// <summary>There the panel opens on the side on which it has opened last.</summary>
    const float AroundMiddle = 60;

    /// <summary>How far down over a building the panel reaches, which leaves guards and muzzles in sight.</summary>
    const float OverRoofs = 0.51f;

    static UIElement? heldButton;
    static bool skillPulseActive;

    SquadSlot[] slots = [];
    UICanvas uiCanvasSquadSelect = null!;
    UIGrid uiGridSquadSelect = null!, uiGridSlowMoTop = null!, uiGridFade = null!;
    FoeEmblems foeEmblems = null!;

    /// <summary>On which side of the member the panel opens: -1 is left. He can stand in the middle for long.</summary>
    int side = 1;

    bool sideIsChosen;

    static bool SwapDisabled => SwapDisabledAbove < BuffManager.Instance.ModifyStat(
        0, BuffManager.DisableSwapHash, building: DravonGameController.Instance.GetActiveBuilding(false));

    bool SquadSelectShows => uiGridSquadSelect.Visibility == UIElement.VisibilityType.Visible;

    Span<SquadSlot> FilledSlots =>
        slots.AsSpan(0, Math.Min(SlotCount, MissionManager.Instance.SelectedSquadCards.Count));

    /// <summary>The colour that is strong against the building under attack.</summary>
    DamageElement SquadTargetColour => foePanel.BuildingColour switch
    {
        DamageElement.RED => DamageElement.BLUE,
        DamageElement.GREEN => DamageElement.RED,
        DamageElement.BLUE => DamageElement.GREEN,
        DamageElement.PURPLE or DamageElement.YELLOW or DamageElement.Undefined => DamageElement.Undefined,
    };

    /// <summary>A card or a skill's button is held: that finger does not steer.</summary>
    public static bool ButtonBeingPressed() => heldButton != null;

    public static void ShowSquadSelect(bool show) => Registered.Alive?.SetSquadSelectVisibility(show);

    /// <inheritdoc cref="SetSquadHUDPosition"/>
    public static void SetSquadSelectScreenPosition(float x, float y) => Registered.Alive?.SetSquadHUDPosition(x, y);

    /// <summary>Marks the cards that cannot be chosen.</summary>
    public static void UpdateInUse()
    {
        if (Registered.Alive is not { } hud)
            return;

        var swapDisabled = SwapDisabled;
        foreach (var slot in hud.FilledSlots)
            slot.UpdateInUse(swapDisabled);
        SquadSkillManager.Instance.UpdateSkillEffects();
    }

    public void SetSquadSelectVisibility(bool show)
    {
        var opens = show && !SquadSelectShows;
        uiGridSquadSelect.SetDrawn(show);
        uiGridSquadSelect.Host.Active = show;
        uiGridFade.SetDrawn(show);
        if (!show)
        {
            foeEmblems.Hide();
            return;
        }

        // A click that came too early for it has closed it for a moment, and who clicks on gets through.
        if (opens && Press.IsMeant)
        {
            Press.Renew(uiGridSquadSelect);
            sideIsChosen = false;
        }

        RefreshBoostTimelines();
        UpdateInUse();
    }

    /// <summary>
    /// The panel opens beside this point, in pixels from the top left. Where the window is too narrow for that, it opens
    /// over the building's roof, below what boosts the building. It is always whole on the screen.
    /// </summary>
    public void SetSquadHUDPosition(float x, float y)
    {
        var (point, size) = (ToCanvas(new(x, y)), uiGridSlowMoTop.DesiredSize);
        var (half, screen) = (size.Width / 2, UIManager.AspectCorrecUIReferenceSize);
        var fromMiddle = point.X - screen.Width / 2;
        if (!sideIsChosen && MathF.Abs(fromMiddle) > AroundMiddle)
            side = MathF.Sign(fromMiddle);
        sideIsChosen = true;

        var beside = new Vector2(point.X + side * (half + BesideMember), point.Y + size.Height);
        uiGridSquadSelect.OffsetXY = beside.X >= half && beside.X <= screen.Width - half
            ? beside with { Y = MathF.Min(beside.Y, screen.Height) }
            : new(
                MathF.Max(half, MathF.Min(point.X, screen.Width - half)),
                MathF.Max(screen.Height * OverRoofs, uiGridBooster.DesiredSize.Height + size.Height));
    }

    /// <summary>The arrows on the cards go by the same element as the emblem beside the enemies' number.</summary>
    public void RefreshBoostTimelines()
    {
        foreach (var slot in FilledSlots)
            slot.ShowBoost(EnemyManager.DamageFactors(foePanel.Element));
    }

    static int SlotOf(UIControl button) => ((UIButton)button).UserData;

    /// <summary>Also when the finger has slid off it: then the player wants to fight on.</summary>
    static void ReleaseHeldButton()
    {
        if (heldButton == null
            || (InputManager.TouchActive(0) && UIRoot.FindControlAt(InputManager.TouchPosition(0).XY) == heldButton))
            return;

        if (skillPulseActive)
            HUD_SkillPulse.HideS();
        (heldButton, skillPulseActive) = (null, false);
    }

    void OnTouchSquad(UIControl card) => heldButton = card;

    void OnTouchSkill(UIControl button)
    {
        if (!SquadSkillManager.Instance.CanActivateSkillButton(SlotOf(button)))
            return;

        (heldButton, skillPulseActive) = (button, true);
        HUD_SkillPulse.ShowRange("Active", button.Transform.Position);
    }

    void OnClickSquad(UIControl card)
    {
        if (heldButton != card || SwapDisabled || !SquadController.Instance.ChangeActiveSquadMember(SlotOf(card)))
            return;

        forceFullSpeed = FullSpeedSeconds;
        OnMemberSwapped();
    }

    void OnClickSkill(UIControl button)
    {
        if (heldButton != button || !SquadSkillManager.Instance.ActivateSkillButton(SlotOf(button)))
            return;

        (forceFullSpeed, heldButton, skillPulseActive) = (FullSpeedSeconds, null, false);
        HUD_SkillPulse.ShowRange("Activated", button.Transform.Position);
        OnSkillUsed();
    }

    void BindSquad()
    {
        uiCanvasSquadSelect = Host.Need<UICanvas>("Canvas:Buttons");
        uiGridSquadSelect = Host.Need<UIGrid>("Grid:ButtonPositioner");
        uiGridSlowMoTop = Host.Need<UIGrid>("Grid:SlowMoTop");
        uiGridFade = Host.Need<UIGrid>("Grid:Fade");
        foeEmblems = new(Host);
        slots = [.. Enumerable.Range(0, SlotCount).Select(index => new SquadSlot(Host, index))];
        foreach (var slot in slots)
        {
            slot.SkillButton.SetEventHandler(OnClickSkill);
            slot.SkillButton.SetHoldEventHandler(OnTouchSkill);
            slot.Card.EnableHold(OnTouchSquad);
            slot.Card.EnableClick(OnClickSquad, true);
        }
    }

    void StartSlots()
    {
        var members = MissionManager.Instance.SelectedSquadCards;
        for (var i = 0; i < SlotCount; i++)
        {
            var lowered = members.Count > 2 && (i == 0 || i == members.Count - 1);
            slots[i].Start(members.ElementAtOrDefault(i), lowered, skillsAllowed: OnBoardingLevel != SwapLesson);
        }

        uiCanvasSquadSelect.Host.Active = true;
        uiCanvasSquadSelect.SetDrawn(true);
    }

    void UpdateFoes()
    {
        if (foePanel.Update())
            RefreshBoostTimelines();
    }

    void UpdateSlots()
    {
        foreach (var slot in FilledSlots)
            slot.Update();
        foeEmblems.Update();
    }
}
