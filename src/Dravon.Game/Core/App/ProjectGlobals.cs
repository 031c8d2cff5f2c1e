namespace Dravon;

/// <summary>What is fixed for the whole game, and the order in which its services come to life.</summary>
public static class ProjectGlobals
{
    public const string ApplicationID = "com.jex.vux";

    public const string CompanyName = "QOR";
    public const string ProjectName = "TVK";
    public const string TextDBName = "QuorlLocalisedText";
    public const string DefaultLanguage = "English";
    public const QORJson.JsonLib DefaultJson = QORJson.JsonLib.VessaJson;

    public const float UiReferenceWidth = 640;
    public const float UiReferenceHeight = 960;

    /// <summary>What every screen may count on, whatever the shape: that of the narrowest window.</summary>
    public const float UiScreenHeight = UiReferenceWidth * 16 / 9;

    // The reference devices below whose performance shadows, fine models and the full set of buildings are dropped.
    public const Hardware.iDevice MinShadowPerf = Hardware.iDevice.iPhone5;
    public const Hardware.iDevice MinLODPerf = Hardware.iDevice.iPadMini1;
    public const Hardware.iDevice MinFullBuildingPerf = Hardware.iDevice.iPhone5;

    /// <summary>Whether a figure's cut scene hands the camera to the shooting view when it ends.</summary>
    public static readonly bool TestShooty = true;

    /// <summary>Texts that the string pool of template links starts with.</summary>
    public static readonly string[] PrefabLinkGlobalStrings = [];

    /// <summary>The partitions that a flush leaves alone.</summary>
    public static PartitionID[] PersistentPartitions() => [PartitionID.SceneGroups, PartitionID.Persistent];

    /// <summary>The partitions whose container stays switched off.</summary>
    public static PartitionID[] HidePartitions() => [PartitionID.Skins];

    public static string GlobalScenesObjectName() => "Global Scenes";

    public static string GlobalScenesPrefabPath() => "app/Global Scenes.prefab";

    public static void OnGlobalScenesLoaded() => TransitionManager.Instance.Init();

    /// <summary>A service may use those before it while it is created. All others come at their first use.</summary>
    public static void CreateManagers()
    {
        LanguageManager.Create();
        TextManager.Create();
        AnalyticsDataManager.Create();
        PurchaseManager.Create();
        QOROneSignal.Create();
        SceneManager.Create();
        EventManager.Create();
        AssetManager.Create();
        CameraManager.Create();
        LightManager.Create();
        EnemyManager.Create();
        OnGUIManager.Create();
        WeaponStatManager.Create();
        MissionManager.Create();
        ProfileManager.Create();
        WeaponDatabase.Create();
        ShaderManager.Create();
        PauseManager.Create();
        CardDefinitionManager.Create();
        ItemManager.Create();
        BuffManager.Create();
        LootDropManager.Create();
        AudioListenerManager.Create();
        QORAdManager.Create();
        DebugGlobal.OnCoreInit();
        DravonInputController.Create();
        DravonHUDController.Create();
        DravonGameController.Create();
        SquadController.Create();
        EnemyTargetManager.Create();
        AIBrainManager.Create();
        RagdollManager.Create();
        RBaseManager.Create();
        SpawnPointManager.Create();
        UIManager.Create();
        IslandManager.Create();

        QORKeyChain.Init(ApplicationID, 32);
        InputManager.UseTouches = true;
        UISystemText.DefaultFontScheme = UITextBlock.FontSchemeType.DarkMono;
    }
}
