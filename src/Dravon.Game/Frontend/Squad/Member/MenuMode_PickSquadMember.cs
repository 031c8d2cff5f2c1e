namespace Dravon;

/// <summary>
/// Three free members on a turntable, of whom the player takes one. Every way out takes the one in front.
/// </summary>
public sealed class MenuMode_PickSquadMember : MenuMode_SquadMember
{
    const int NumChars = 3;

    /// <summary>The carousel's place is a time on its slots' timelines; this is one full turn.</summary>
    const float MaxTime = 1.5f, TimePerCharacter = MaxTime / NumChars;

    const float SpinPerScreen = 8, SpinDamping = 0.9f, SnapRate = 2.5f;
    const float FireDebounceSeconds = 0.2f;

    /// <summary>Of the narrowest screen's width: there the two others stand.</summary>
    const float NeighbourShare = 0.3f;

    /// <summary>As a drag that takes the turntable one place on.</summary>
    const float SpinToNeighbour = 3.5f;

    /// <summary>It spins faster for half a second after a click: the next one may be the second of a double click.</summary>
    const float StillSpeed = 0.15f;

    readonly List<Offer> offers = [];
    SceneObject carouselRoot = null!;
    Scenery? floorStatic, floorSpin;

    /// <summary>The offer in front. It is still there at the next visit.</summary>
    int currCharacter;

    /// <summary>Counts the members that stand, and their projectiles as one more.</summary>
    int characterLoaded;

    Vector3 pressedAt;
    float currTime, spinSpeed, previousDragX, fireDebounce;
    bool dragActive, endsFiring, characterChosen, processingModeChange;

    /// <summary>
    /// The first kinds that the player lacks; if they are too few, the others from the list's start. Nobody stands there
    /// twice unless the list is too short.
    /// </summary>
    public static List<string> ChooseOffers(string[] selection, Func<string, bool> isOwned)
    {
        List<string> chosen = [.. selection.OrderBy(isOwned).Take(NumChars)];
        for (var i = 0; chosen.Count < NumChars && selection.Length > 0; i++)
            chosen.Add(selection[i % selection.Length]);

        return chosen;
    }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        carouselRoot = UiScene.Need("PickSquadRoot");
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        (SquadCardList, CurrSquadIdx) = ([], 0);
        (characterChosen, processingModeChange, dragActive, spinSpeed) = (false, false, false, 0);
        base.Begin(menu, previousMode);
        ModalTopStripDialog.HideBackButton();
        ShowCarousel(true);
        InitMenuScene();
        currTime = currCharacter * TimePerCharacter;
        View.CutTo(StageCamera.PickSquadCameraName);
        ShowHintInFront();
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        if (processingModeChange && GameFlowController.ForceRestart)
        {
            processingModeChange = false;
            base.Change(menu, (int)MenuModes.Exit);
        }

        if (!characterChosen && offers.Count > 0)
            UpdateCarousel();

        SetCarouselRotation();
    }

    public override void End(MenuController menu, int nextMode)
    {
        base.FireEnd();
        ShowOthers(true);
        foreach (var offer in offers)
        {
            offer.Viewer.Release();
            EngineObject.Destroy(offer.Slot);
        }

        offers.Clear();
        ShowCarousel(false);
        Lesson.PickSquadCard.End();
        ModalTopStripDialog.ShowBackButton(null); // the base takes one away
        base.End(menu, nextMode);
        MenuMode_MainMenu.CheckForLessons();
    }

    public override bool Change(MenuController menu, int nextMode)
    {
        if (processingModeChange || TransitionOutActive)
            return false;
        if (offers.Count == 0)
            return base.Change(menu, nextMode);

        (processingModeChange, characterChosen, spinSpeed) = (true, true, 0);
        Audio.Post("Hud/SquadWheel_Choose");
        var (picked, profile) = (offers[currCharacter].Card.FID, ProfileManager.Instance);
        profile.SnapshotCards();
        MenuMode_Helpers.SendBehindWait(Leave, done => profile.RequestPickSquad(picked, done));
        return false;

        void Leave(bool error)
        {
            if (error)
                ServerErrorHandler.ProcessServerError();

            // Somebody new has just been looked at, but who was there already brings medals.
            var medals = new RewardCardHelper().GatherRewards(null).FindAll(card => card.IsCommodityCard);
            ModalCardRewardDialog.InvokeAsync_Generic(medals, GoOn);
        }

        void GoOn()
        {
            if (!processingModeChange)
                return;

            processingModeChange = false;
            base.Change(menu, nextMode);
        }
    }

    protected override bool CanBeginTransitionIn() => characterLoaded > offers.Count && EnvironmentIsShowing;

    protected override Steps LoadEnvironment()
    {
        if (EnvironmentIsShowing)
            yield break;

        yield return Wait.For((floorStatic = AddScenery("Floor_PickSquadStatic", "PF_INT_FloorSelectStatic")).Load());
        yield return Wait.For((floorSpin = AddScenery("Floor_PickSquadSpin", "PF_INT_FloorSelectSpin")).Load());
    }

    protected override void AddButtonHandlers()
    {
        ItemInfoStrip.AddButtonHandlers();
        UiButtonFireToggle.OnClickEvent += _ => OnPress();
    }

    protected override void SetNormalCamera()
    {
        if (!IsFiring)
            View.CurrentCameraTarget = StageCamera.PickSquadCameraName;
    }

    /// <param name="num">-1 for the one in front.</param>
    protected override CharacterViewer? GetCharacterViewer(int num) =>
        offers.ElementAtOrDefault(num == -1 ? currCharacter : num)?.Viewer;

    protected override MetaCard? GetSquadCard(int squadIdx) =>
        currCharacter < offers.Count ? offers[currCharacter].Card : null;

    protected override void UpdateStreaming()
    {
    }

    protected override void UpdateRotation()
    {
    }

    protected override bool CanFire() => false;

    protected override bool FireStart(int num)
    {
        if (!base.FireStart(num))
            return false;

        fireDebounce = FireDebounceSeconds;
        ShowOthers(false); // the camera stands among them
        return true;
    }

    protected override void FireEnd()
    {
        if (fireDebounce > 0)
            return;

        base.FireEnd();
        ShowOthers(true);
        View.CutTo(StageCamera.PickSquadCameraName);
        ShowHintInFront();
        (dragActive, fireDebounce) = (false, FireDebounceSeconds);
    }

    protected override void OnClickLevelUp(UIControl control)
    {
        if (!characterChosen)
            MenuController.TransitionToPreviousMode();
    }

    static bool IsOwned(string id) => SquadCardDefinition.GetCurrentSquadDef(id) != null;

    static float Wrap(float time) => (time % MaxTime + MaxTime) % MaxTime;

    float ShortestWayTo(float time) => Wrap(time - currTime + MaxTime / 2) - MaxTime / 2;

    void ShowCarousel(bool shown)
    {
        carouselRoot.Active = shown;
        floorStatic?.Show(shown);
        floorSpin?.Show(shown);
    }

    void ShowOthers(bool shown)
    {
        foreach (var (i, offer) in offers.Index())
            offer.Viewer.EnemyInstance().Alive?.SetRender(shown || i == currCharacter);
    }

    void InitMenuScene()
    {
        var selection = MetaConstsManager.MetaConsts.OnboardingSquadSelection;
        foreach (var id in ChooseOffers(selection, IsOwned))
        {
            var slot =
                Helper.InstanceAsset(carouselRoot, MenuControllerAssets.Instance.UiPrefabs.PrefabPickSquadCarousel)!;
            offers.Add(new(
                new MetaCard { FID = id }, slot,
                slot.Need<CharacterViewer>("CharacterViewer"), slot.Need<TimelineController>("Timeline:Select")));
        }

        characterLoaded = 0;
        StartLoad(PopulateForSquad());
        if (offers.Count > 0)
            ShowSquadDetails(currCharacter);
    }

    /// <summary>The projectiles first: a weapon takes its muzzle flash when it is made.</summary>
    Steps PopulateForSquad()
    {
        yield return Wait.For(Stages.LoadProjectilesAsync([.. offers.Select(offer => offer.Card.Weapon)]));
        characterLoaded++;
        foreach (var (i, (card, _, viewer, _)) in offers.Index())
        {
            viewer.SpawnCharacter(card, $"viewer{i}", loadProjectiles: false, _ =>
            {
                viewer.SetWeaponPose(GripOf(card), random: 0);
                viewer.EnemyInstance().Alive?.Transform.SetParent(viewer.StagePosition!.Transform);
                viewer.RefreshPosition();
                viewer.SetSkinScale(Vector3.One);
                viewer.SetSkinRotation(Vector3.Zero);
                characterLoaded++;
            });
        }
    }

    void ShowSquadDetails(int num)
    {
        var tunables = MetaConstsManager.MetaConsts;
        PopulateSquadMemberDetailsFromCard(
            offers[num].Card, promoted: false, pickSquad: true,
            (int)tunables.OnboardingPickSquadMaxHP, tunables.OnboardingPickSquadMaxATK);
        ItemInfoStrip.GetPurchaseButtonLevelUp().PopulateForText(TextManager.Msg("ITEMINFOSTRIP_PickSquadMember"));
    }

    /// <summary>Who is there already does not join again, and that is said before the pick.</summary>
    void ShowHintInFront() => ShowHint(
        GetSquadCard(currCharacter) is { FID: var member } && IsOwned(member)
            ? XUIFullScreenCard.DoubleOf(member)
            : TextManager.Msg("PICKSQUADMEMBERDIALOG_Desc"));

    void OnPress()
    {
        endsFiring = IsFiring;
        if (IsFiring)
            FireEnd();
        (dragActive, previousDragX, pressedAt) = (!IsFiring, PointerX, InputManager.TouchPosition(0));
    }

    void UpdateCarousel()
    {
        fireDebounce = MathF.Max(fireDebounce - Clock.Delta, 0);
        spinSpeed *= IsFiring ? 0 : SpinDamping;
        if (!IsFiring)
        {
            BringToFront((int)MathF.Round(currTime / TimePerCharacter) % NumChars);
            if (dragActive)
                UpdateDrag();
            else
                currTime += ShortestWayTo(currCharacter * TimePerCharacter) * Clock.Delta * SnapRate;
        }

        currTime = Wrap(currTime + spinSpeed * Clock.Delta);
        floorSpin?.Copy.Alive?.Transform.LocalEulerAngles = new(0, currTime * -360 / MaxTime, 0);
    }

    void SetCarouselRotation()
    {
        for (var i = 0; i < offers.Count; i++)
            offers[i].Timeline.Time = Wrap(currTime - i * TimePerCharacter);
    }

    void BringToFront(int num)
    {
        if (num == currCharacter)
            return;

        ShowSquadDetails(currCharacter = num);
        ShowHintInFront();
        offers[num].Viewer.SetSelectTrigger();
        Audio.Post("Hud/SquadWheel_Select");
    }

    void UpdateDrag()
    {
        if (InputManager.TouchActive(0))
        {
            (spinSpeed, previousDragX) = (spinSpeed + (PointerX - previousDragX) * SpinPerScreen, PointerX);
            return;
        }

        dragActive = false;
        if (endsFiring || Vector3.Distance(InputManager.TouchPosition(0), pressedAt) >= UIRoot.TremblingDistance
            || MathF.Abs(spinSpeed) >= StillSpeed || fireDebounce > 0)
            return;

        if (PointerX is < NeighbourShare or > 1 - NeighbourShare)
        {
            spinSpeed = PointerX < NeighbourShare ? SpinToNeighbour : -SpinToNeighbour;
            return;
        }

        currTime = currCharacter * TimePerCharacter;
        FireStart(currCharacter);
    }

    /// <param name="Card">Nobody's: it holds only the member's id.</param>
    sealed record Offer(MetaCard Card, SceneObject Slot, CharacterViewer Viewer, TimelineController Timeline);
}
