namespace Dravon;

/// <summary>Shows one character in a menu: a bare skin with a weapon in its hand, or one spawned as in a mission.</summary>
/// <remarks>Release it before it shows the next, and let one show call back before the next begins.</remarks>
public sealed partial class CharacterViewer : Script
{
    const string FallbackSkin = "skin0000";
    const string MenuBrain = "brain:loyalty=Attacker:animSet=SquadUI:healthHUD=true uisquadfire uisquadidle";
    const int LayerSteps = 10;
    const float SpawnPatienceSeconds = 5;

    /// <summary>Where the character stands.</summary>
    public SceneObject? StagePosition;

    public SceneObject? ViewCamera;

    /// <summary>Of a bare skin; a spawned character is always on the layer of the UI's models.</summary>
    public Layers LayerID = Layers.User_UI3D;

    /// <summary>How many viewers wait for their character. A deck that is closed to one looks used up.</summary>
    static int spawning;

    CharacterSkinInstance? skinInstance;

    /// <summary>Outside the front end, the factory of which this viewer holds a load.</summary>
    CharacterSkinFactory? loadedFactory;

    EnemyBaseController? enemyInstance;
    SceneObject? weaponGO;
    string? heldWeaponID, heldAssetKey;

    /// <summary>For so many more steps, what the character's brain attaches is put on its layer.</summary>
    int weaponLayerSetCount = LayerSteps;

    Transform Stage => (StagePosition.Alive ?? Host).Transform;

    protected override void OnLateStep()
    {
        if (enemyInstance == null || weaponLayerSetCount < 0)
            return;

        enemyInstance.Host.SetLayer((int)Layers.User_UI3D, below: true);
        weaponLayerSetCount--;
    }

    public EnemyBaseController? EnemyInstance() => enemyInstance;

    /// <param name="colourSet">Null for the character's own.</param>
    /// <param name="callback">Gets true when the skin is shown, false if not even a stand-in could be.</param>
    public void SetSkin(string skinID, string? colourSet, string? weaponID, Action<bool>? callback = null)
    {
        weaponLayerSetCount = LayerSteps;
        Run(SetSkin_Async(skinID, colourSet, weaponID ?? "", callback));
    }

    /// <param name="callback">Gets false when the character is shown, and true after an error.</param>
    public void SpawnCharacter(MetaCard card, string deckName, bool loadProjectiles, Action<bool>? callback = null)
    {
        weaponLayerSetCount = LayerSteps;
        Run(SpawnCharacter_Async(card, deckName, loadProjectiles, callback));
    }

    /// <summary>Loads what these weapons and their sub-weapons fire.</summary>
    public Steps LoadProjectiles(params string[] weaponIDs)
    {
        var projectiles = weaponIDs.SelectMany(id => WeaponDatabase.GetWeaponByID(id)?.AllWeapons() ?? [])
            .Select(id => WeaponDatabase.GetWeaponByID(id)?.ProjectileID ?? "")
            .Where(id => id.Length > 0);

        var done = false;
        ProjectileManager.Instance.LoadProjectiles([.. projectiles], _ => done = true);
        while (!done)
            yield return Wait.Frame;
    }

    /// <summary>Puts a weapon that has been loaded into the character's hand.</summary>
    public SceneObject? SpawnWeapon(string weaponID)
    {
        var weapon = WeaponManager.Instance.CreateWeapon(WeaponDatabase.CreateWeaponInstance(weaponID), Weapon.OwnerType.Enemy, 0);
        if (weapon == null)
            return null;

        foreach (var renderer in weapon.AllBelow<Renderer>())
            (renderer.CastShadows, renderer.ReceiveShadows) = (true, false);

        var gun = weapon.Get<WeaponProjectile>();
        var bone = enemyInstance != null ? CharController.GetWeaponParentBoneName(gun) : CharController.WeaponHand;
        AttachWeaponToPropBone(weapon.Transform, gun.Alive?.RightHandLocator.Alive?.Transform, bone);
        return weapon;
    }

    public void AttachWeaponToPropBone(Transform weapon, Transform? rightHandLocator, string boneName)
    {
        var bone = CharController.SearchHierarchyForBone(Stage, boneName).Alive ?? Transform;
        CharController.Hold(weapon, bone, rightHandLocator);
        weapon.Host.SetLayer(bone.Host.Layer, below: true);
    }

    /// <summary>Gives everything back, and ends a show that has not called back yet.</summary>
    public void Release()
    {
        StopAll();
        ReleaseSkin();
        ReleaseEnemyInstance();
    }

    public void ReleaseSkin()
    {
        poseRefreshOnUpdate = poseIsActive = false;
        PutWeightAway();
        Pooled.Release(weaponGO);
        Pooled.Release(skinInstance.Alive?.Host);
        loadedFactory?.Unload(null);
        (weaponGO, skinInstance, loadedFactory) = (null, null, null);
        if (enemyInstance == null)
            ReleaseWeapon();
    }

    public void ReleaseEnemyInstance()
    {
        PutWeightAway();
        enemyInstance.Alive?.DestroyEnemyAndWeapons();
        enemyInstance = null;
        if (Host.Below<PlayerBaseSpawn>().Alive is { } node)
            (node.Enemy, node.EnemyController) = (null, null);
        if (heldAssetKey != null)
            GameAssetManager.Instance.RemoveMapEditorAsset(heldAssetKey);
        heldAssetKey = null;
        if (skinInstance == null)
            ReleaseWeapon();
    }

    public static string MenuControllerKey(string? archetypeID) => archetypeID switch
    {
        "archetypeTANK" => "SQUADUI_TANK",
        "archetypeFEML" => "SQUADUI_FEML",
        _ => "SQUADUI_HEVY",
    };

    Steps SetSkin_Async(string skinID, string? colourSet, string weaponID, Action<bool>? callback)
    {
        yield return Run(TakeSkin(skinID, colourSet));
        if (skinInstance == null)
            yield return Run(TakeSkin(FallbackSkin, colourSet));
        if (skinInstance == null)
        {
            callback?.Invoke(false);
            yield break;
        }

        skinInstance.Transform.SetParent(Stage, keepWorld: false);
        if (skinInstance.Animator.Alive is { } animator)
        {
            var key = MenuControllerKey(skinInstance.OwnerSkinFactory?.ArchetypeDefinition()?.FriendlyID);
            animator.Controller = GameAssetManager.Instance.AnimController(key).Alive ?? animator.Controller;
            animator.ResetTrigger(AnimID_LevelUpTrigger);
            animator.ApplyRootMotion = false;
        }

        if (weaponID.Length > 0)
        {
            yield return Run(HoldWeapon(weaponID));
            weaponGO = SpawnWeapon(weaponID);
        }

        callback?.Invoke(true);
    }

    Steps TakeSkin(string skinID, string? colourSet)
    {
        var (done, wanted) = (false, true);
        try
        {
            if (UIAssetManager.ValidInstance())
            {
                UIAssetManager.Instance.SkinFactoryCache().GetSkinFactory(skinID, Take);
            }
            else if (CharacterManager.Instance.SkinDefinition(skinID) != null
                && GameAssetManager.Instance.GetAssetFactory($"SK:{skinID}") is CharacterSkinFactory shared)
            {
                loadedFactory?.Unload(null);
                (loadedFactory = shared).Load(_ => Take(shared));
            }
            else
            {
                yield break;
            }

            while (!done)
                yield return Wait.Frame;
        }
        finally
        {
            wanted = false; // the menu may close while the skin loads
        }

        void Take(CharacterSkinFactory? factory)
        {
            done = true;
            if (wanted)
                skinInstance = factory?.Instantiate(LayerID, colourSet);
        }
    }

    Steps SpawnCharacter_Async(MetaCard card, string deckName, bool loadProjectiles, Action<bool>? callback)
    {
        var deck = new EnemyDeck(
            deckName, SquadManager.Instance.BuildSquadDeck([card], numGold: 0), doShuffle: false, canUseLoMemAssets: false);
        if (Host.Below<PlayerBaseSpawn>().Alive is not { } node || deck.PullCard() is not EnemyCard shown)
        {
            callback?.Invoke(true);
            yield break;
        }

        yield return Run(HoldModel(shown));
        yield return Run(HoldWeapon(shown.GetPrimaryWeaponID()));
        if (loadProjectiles)
            yield return Run(LoadProjectiles(shown.GetPrimaryWeaponID()));
        yield return Run(Spawn(node, deck));

        if (enemyInstance == null)
            ReleaseEnemyInstance();
        callback?.Invoke(enemyInstance == null);
    }

    Steps Spawn(PlayerBaseSpawn node, EnemyDeck deck)
    {
        var editor = MapEditorManager.Instance;
        editor.AddEnemyDeck(deck.DeckName, deck);
        (node.AiActions, node.AiActionOverride, node.EnemyDeck) = (MenuBrain, true, deck.DeckName);
        node.SetSpawnCallback(Present);
        node.SetPlayerSpawn();
        node.Host.Active = true;
        spawning++;
        editor.SetEditorCardsEnabled(true);
        try
        {
            var end = Clock.UnscaledNow + SpawnPatienceSeconds;
            while (enemyInstance == null && node.Host.Active && Clock.UnscaledNow < end)
            {
                node.SpawnTime = 0; // a screen stays covered until they stand
                yield return Wait.EndOfFrame;
            }
        }
        finally
        {
            editor.SetEditorCardsEnabled(--spawning > 0);
            node.SetSpawnCallback(null);
            node.Alive?.Host.Active = false;
        }
    }

    void Present(EnemyBaseController character)
    {
        enemyInstance = character;
        character.AutokillOnDisable = false; // its node is about to be switched off
        character.SetRender(true);
        character.Host.SetLayer((int)Layers.User_UI3D, below: true);
        RefreshPosition();
    }

    Steps HoldModel(EnemyCard card)
    {
        heldAssetKey = EnemyManager.Instance.EnemyDefinition(card.Name)
            ?.AssetInfoForLevel(card.Level, MissionManager.Instance.AssetLOD(), canUseLoMem: false);
        if (heldAssetKey == null)
            yield break;

        var done = false;
        GameAssetManager.Instance.AddMapEditorAsset(heldAssetKey, _ => done = true);
        while (!done)
            yield return Wait.Frame;
    }

    Steps HoldWeapon(string weaponID)
    {
        ReleaseWeapon();
        heldWeaponID = weaponID;

        // On the manager, so that it ends properly even if the menu closes first.
        yield return WeaponManager.Instance.Run(WeaponManager.Instance.AddCharacterViewerWeaponAsync(weaponID));
    }

    void ReleaseWeapon()
    {
        if (heldWeaponID != null)
            WeaponManager.Instance.RemoveCharacterViewerWeapon(heldWeaponID);
        heldWeaponID = null;
    }
}
