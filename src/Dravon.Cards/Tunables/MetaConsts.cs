/*
 * Holds the game's settings as public fields that Parse fills by name from the tweak file and that
 * rules such as GemPrices read directly. A field that the file leaves out keeps the value it
 * starts with here. ConcreteABTests must run before a tested value is read as a plain one: it
 * finds the public fields by reflection and has each MetaABTest, alone or in an array, pick its
 * alternative by the profile's number. The choice is kept in the test itself, so one instance
 * shows one profile's choices at a time; a server with many asks For instead.
 */
namespace Dravon.Cards;

/// <summary>The global tunables, as the server's tweak file sets them. Nobody changes them after that.</summary>
public sealed partial class MetaConsts
{
    // Tweak file
    public int TweakVersion;
    /// <summary>
    /// Like the other arrays, lists and texts here it starts empty and not null, so readers can
    /// loop over it or ask its length when the tweak file is silent.
    /// </summary>
    public string[] TweakWarnIgnoreFields = [];

    // Crew experience
    public float Crew1XPPercentage;
    public float Crew2XPPercentage;

    // Language and general UI
    public int LanguageTextEntryMaxWordLength;
    public string[] LanguageSortedAvailableList = [];
    public float UiElementGenericFadeInDuration;
    public float UiSpinnerVisDelay;
    public float CommodityCycleDelay;
    public string[] LoadingScreenMap = [];
    public bool ScreenCaptureEnabled;
    public bool ScreenBroadcastEnabled;
    public bool OskEnablePreload;
    public string ActiIndStr = "";
    /// <summary>
    /// An array of tests passes as a MetaABTest[], because arrays of classes convert to arrays of
    /// their base, and so ConcreteABTests reaches the elements. It would pass over a List of tests.
    /// No element may be null, since Init is called on each.
    /// </summary>
    public MetaABTestString[] AbMsgKeys = [];

    /// <summary>
    /// Entries are keys of texts, as the attribute marks them, and not the wording itself.
    /// </summary>
    [RefersTo(NameKind.TextKey)]
    public string[] SplashHintKeys = [];

    public int SplashHintDelay;

    // Brag blockers
    public float BragBlockerDuration_Gacha;
    public float BragBlockerDuration_Generic;
    public float BragBlockerDuration_Mission;
    public float BragBlockerDuration_Property;
    public float BragBlockerDuration_PVP;
    public float BragBlockerDuration_Volcano;
    public float BragBlockerDuration_DailyLogin;
    public float BragBlockerDuration_Quest;
    public float BragBlockerDuration_InboxGift;
    public float BragBlockerDuration_PVPDailyStars;

    // Cartels
    public int CartelMaxMembers;
    public bool[] CartelLeaderPermit = [];
    public bool[] CartelElderPermit = [];
    public bool[] CartelMemberPermit = [];
    public int CartelMaxNameLength;
    public int CartelMaxMottoLength;
    public int CartelMaxSearchLength;
    /// <summary>
    /// Starts as Free rather than null, so a price can be read even when the tweak file sets none.
    /// The file's key is the whole name with its 2; after a rename Parse would report the old key
    /// to unknownKey.
    /// </summary>
    public CommodityAmount CartelCostToCreate2 = CommodityAmount.Free;
    public int CartelCreateMinPlayerTrophy;
    public int CartelCreateMaxPlayerTrophy;
    public int CartelCreateMinTrophyStep;
    public int CartelMinHeroLevel;
    public int CartelNumIcons;

    // Chat, inbox and news
    public int ChatCartelMessagesRefresh_IntervalMin;
    public int ChatCartelMessagesRefresh_IntervalMax;
    public int ChatCartelMessagesRefresh_IntervalDelta;
    public int ChatCartelMaxMessageCount;
    public int ChatGlobalMessagesRefresh_IntervalMin;
    public int ChatGlobalMessagesRefresh_IntervalMax;
    public int ChatGlobalMessagesRefresh_IntervalDelta;
    public int ChatGlobalMaxMessageCount;
    public int ChatMaxMessageLength;
    public int ChatNewPostCheck_IntervalMin;
    public int ChatNewPostCheck_IntervalMax;
    public int ChatNewPostCheck_IntervalDelta;
    public int ChatLifetimeBanMinDays;
    public float ChatCartelDelayBetweenHelpRequests;
    public float ChatMaximumMessageTextHeight;
    public int InboxNewPostCheck_IntervalMin;
    public int InboxNewPostCheck_IntervalMax;
    public int InboxNewPostCheck_IntervalDelta;
    public float InboxUnreadMessageLifetime;
    public float InboxReadMessageLifetime;
    public bool InboxClientCheckMsgCriteria;
    public int InboxCartelLegacyInviteExpireHours;
    public float NewsTimeLimitedMissionDuration;

    // Player profile and experience
    public int PlayerMaxNameLength;
    public string[] PlayerXPPurchaseItems = [];
    public string[] AdvertXPReward = [];
    public int MinLevelForLevelAnimationOptions;
    public int MinLevelForSquadMode;
    public int MinLevelForGachaMode;
    public int DisableNagsHeroLevel;

    // Gem prices and purchases
    public string[] ShieldCostTime = [];
    public bool PurchaseCloseNow;
    public int PurchaseCleanupAfter;
    /// <summary>
    /// Pairs of seconds and gems, with rising thresholds, since PieceWiseLinear stops at the first
    /// one above the value. Between two pairs it draws a line, and Price rounds up: with 60, 1,
    /// 3600, 20 a wait of 1830 seconds comes to 10.5 and costs 11 gems. No more than the first 256
    /// numbers are read.
    /// </summary>
    public int[] TimeToHard = [];
    /// <summary>
    /// Same form as TimeToHard, but OfCoolDown does not ask FreeUpgradeTime, so even one second is
    /// priced. Below the first threshold the first line runs on, down to 0 at the lowest: with 60,
    /// 1, 3600, 20 a second gives about 0.68 and costs 1 gem.
    /// </summary>
    public int[] CoolTimeToHard = [];
    /// <summary>
    /// Pairs of amount and gems. CanBuy asks only whether gold has a table, not what is in it, so
    /// it is true for an empty one too; the price is then 0.
    /// </summary>
    public int[] GoldToHard = [];
    /// <summary>
    /// A single pair makes a flat price: 100, 5 costs 5 gems for any amount of oil, even for 0.
    /// MissingCommoditiesToHard does not ask for 0, since it prices only what is lacking.
    /// </summary>
    public int[] OilToHard = [];
    /// <summary>
    /// The last two pairs also set the price of all larger amounts, as their line goes on: with
    /// 100, 1, 1000, 5 an amount of 1900 costs 5 + 4 = 9 gems.
    /// </summary>
    public int[] ElixirToHard = [];
    /// <summary>
    /// One table serves all of Commodities.Medals. In MissingCommoditiesToHard each lacking payment
    /// starts at the table's beginning again, so two shortfalls of 10 cost twice the price of 10,
    /// not the price of 20.
    /// </summary>
    public int[] MedalToHard = [];

    /// <summary>What captains pay for experience. It grows slowly, so that a high level does not cost a fortune.</summary>
    public int[] ExperienceToHard = [];

    /// <summary>
    /// Seconds, compared after rounding up and only by "less than": at 300 a wait of 299 seconds is
    /// free, while 299.5 becomes 300 and is priced by TimeToHard. At 0 no wait with time left is
    /// free.
    /// </summary>
    public int FreeUpgradeTime;
    public int ButtonMostPopular;
    public int ButtonBestValue;
    public CommodityAmount[] ConfirmationCommoditySpend = [];

    /// <summary>The same for what is easily clicked by mistake, like a button that only saves time.</summary>
    public CommodityAmount[] ConfirmationSooner = [];

    public int ConfirmationArchUnlockHexPrompt;

    // Offers, adverts and interstitials
    public string WatchAdvertReward = "";
    public string FuseZone_exitLevel = "";
    public bool EnableSdkAds;
    public bool EnableVideoAd;
    public bool EnableVideoAd_512;
    public bool DumpResourcesVideoAd_1Gb;
    public bool DumpResourcesVideoAd_512;
    public string OfferContentURL = "";
    /// <summary>
    /// With new() there are no alternatives, and it reads as an empty text even after Init. A text
    /// assigned here is split at each question mark, so no alternative can contain one.
    /// </summary>
    public MetaABTestString OfferIAP_Trigger = new();
    /// <summary>
    /// From "30?60?90" a profile with the number 40 gets index floor(3 * 40 / 100) = 1, thus 60.
    /// The number 100 would give index 3 and is clamped to 2.
    /// </summary>
    public MetaABTestInt OfferIAP_DurationInMinutes = new();
    /// <summary>
    /// ConcreteABTests gives all tests the same number, so those with equally many alternatives
    /// pick the same place. Values that belong together across the OfferIAP fields need equal
    /// counts: 60 picks the second of two or of three, but the third of four.
    /// </summary>
    public MetaABTestString OfferIAP_ProductID = new();
    public MetaABTestString[] OfferIAP_DailyRewards = [];
    public MetaABTestString OfferIAP_FinalReward = new();
    public MetaABTestInt OfferIAP_CostSavingPercentage = new();
    public bool EnableNewOfferSystem;
    public bool EnableInterstitials;
    public bool EnableInterstitialSpotFreeChest;
    public bool EnableInterstitialSpotPVPBoat;
    public bool EnableInterstitialSpotExitLevel;
    public List<string> LiveOffers = [];
    public string InterstitialProxyAd = "";
    public string InterstitialProxyAd_ExitLevel = "";
    public int AdvertCoolReduction;
    public int AdvertTimeReduction;
    public float AdvertPvEResourceBoost;
    public float AdvertPvPResourceBoost;

    // Reward filters and reward display
    public string[] DefaultDestructionDecks = [];
    public string[] FilterRewardCards = [];
    public string[] FilterRewardCards_ForceIn = [];
    public string[] FilterRewardCards_ForceOut = [];
    public string[] FilterRewardCards_includeMissionRewards = [];
    public string[] RewardForRedeem = [];
    public string[] RewardForInvite = [];
    public string[] RewardHUDFilterResource = [];
    public string[] RewardHUDFilterLootTypes = [];
    public string[] RewardHUDAtlasMapping = [];
    /// <summary>
    /// MostMedals divides by the smallest number in here: if that is 200, guards of 1000 health
    /// leave at most 5. A smallest number below 1 counts as 1, and so does an empty array; the
    /// limit is then the health itself.
    /// </summary>
    public string[] HitPointsToMedals = [];

    /// <summary>By rarity, for each level of the Town Hut.</summary>
    public string[] DuplicateMedals = [];

    // Service switches
    public bool SyncOneSignalLang;
    public bool EnableSdkAdjust;
    public bool EnableSdkAmplitude;
    public int GPGCacheEnable;
    public bool EnableOneSignal;
    public bool FabricLogs;
    public bool FabricKeys;

    // Notifications
    [RefersTo(NameKind.TextKey)]
    public string[] ComebackNotifText = [];

    public float[] ComebackNotifDays = [];

    [RefersTo(NameKind.TextKey)]
    public string[] ServerNotifsText = [];

    public int ServerNotifsEnabled;
    public int[] ServerNotifsUIOrder = [];
    public int DefaultNotifFlags;
    public float RewardBargeNotifHours;
    public int PendingEventNotifCount;
    public int EnableEventEndedNotif;
    public float PvpShieldNotifWarnSeconds;
    public MetaABTestInt PushLoginRewardNotifyMissedCycles = new();
    public MetaABTestInt PushLoginRewardNumNotifications = new();
    public MetaABTestInt RetentionPullRewardNumNotifications = new();

    // Save prompts
    public bool SavePopupsEnabled;
    public bool SavePopupAfterPurchase;
    public bool SavePopupAfterLevelUp;
    public int[] SavePopupAtLevelUps = [];
    public int SavePopupLevelIncrement;
    public float SavePopupInitialDelay;
    public float SavePopupMainMenuDelay;
    public float SavePopupIntervalHours;
    public int DoMarmitePromptAtLevel;

    // Links and options screen
    public string AppUpdateURL = "";
    public string AppRateURL_iOS = "";
    public string OptionsURL_Facebook = "";
    public string OptionsURL_FAQ = "";
    public string OptionsURL_Forums = "";
    public string OptionsURL_Instagram = "";
    public string OptionsURL_Mobcrush = "";
    public string OptionsURL_PrivacyPolicy = "";
    public string OptionsURL_TermsOfService = "";
    public string OptionsURL_Twitch = "";
    public string OptionsURL_Twitter = "";
    public string OptionsURL_Updates = "";
    public string OptionsURL_YouTube = "";
    public string Options_FacebookApp = "";
    public string Options_ReportEmail = "";
    public string OptionsURL_ZenDeskReport = "";
    public int OptionsHAS_VisibilityMask;
    public float OptionsSSDuration;

    // Missions
    public int RaidSyncFrequency;
    public string TutorialMissionUID = "";
    public int PveAttackTime;
    public string[] ExcludeClientMissionVersions = [];
    public int[] DamageToStars = [];
    public string MissionUID_pvpBaseTest = "";
    public string MissionUID_remoteBaseTest = "";
    public string MissionUID_pvpEnemy = "";
    public string MissionUID_rBaseEnemy = "";
    public string MissionUID_rBaseTest = "";
    public string[] MissionUID_FreeShufflePath = [];
    public string[] MissionUID_NoAdResourceBoost = [];
    /// <summary>
    /// Readers get the list itself and not a copy, so a change made through it would reach all who
    /// share these tunables.
    /// </summary>
    public List<string> MissionUID_excludeFilter = [];
    public List<string> MissionUID_VIP = [];
    public string[] MissionTutorials = [];

    // Device tiers and memory
    public string[] DevCapsOverride = [];
    public int DevCapsMemDefaultYearMin;
    public int DevCapsMemDefaultYearMid;
    public int DevCapsMemDefaultLevelMin;
    public int DevCapsMemDefaultLevelMid;
    public int DevCapsMemDefaultLevelMax;
    public int DevCapsPerfDefaultYearMin;
    public int DevCapsPerfDefaultYearMid;
    public int DevCapsPerfDefaultLevelMin;
    public int DevCapsPerfDefaultLevelMid;
    public int DevCapsPerfDefaultLevelMax;
    public int DeviceSettings_LowMemFSDivisor;
    public string[] DeviceSettings_gameLODBiasLevels = [];
    public bool DumpCardIcons_512;
    public bool DumpCardIcons_1Gb;

    // Platform sign-in and game services
    public bool GameCenterAppPrompt;
    public float GameCenterPostScoreTimeout;
    public bool AllowGoogleSignOut;
    public int AmazonLoginStrategy;
    public float AmazonToastTimeout;
    public float AmazonSignInTimeout;
    public bool ShowProfileStatusDialogToConnect;
    public bool ShowProfileStatusDialogToDisconnect;
    public string[] SocialAchievements = [];
    public string[] SocialLeaderboards = [];

    // Assets, content and patching
    public string LoadPolicy = "";
    public bool AssetManagerThrowOnNullBundle_FILE;
    public bool AssetManagerfallbackToWWWLoader;
    public string[] AssetFallbacks = [];
    public string[] CdnRootURLArray = [];
    public int CdnSwitchRetryCount;
    public string[] AppIDPatchVersionMap = [];
    public float CarrierDataCheckLimitMb;

    // PvP
    public int PvpChooseAttackTime;
    public int PvpAttackTime;
    public int PvpHeartbeatTime;
    public int PvpGraceTime;
    public CommodityAmount[] PvpNewEnemyShuffleCost2 = [];
    public float PvpProduceMult;
    public float PvpHQShare2;

    /// <summary>By strength, from 1 on: what a way must hold of a raider to be lost as often as not.</summary>
    public int[] PvpRaiderStrength = [];

    /// <summary>Nobody raids an island whose headquarters has a lower level.</summary>
    public int PvpRaidsFromHQ;

    /// <summary>More raids than these do not come in any seven days.</summary>
    public int PvpRaidsAWeek;

    /// <summary>So long raiders still go by the old headquarters after an upgrade.</summary>
    public int PvpDaysToNotice;

    public int PvpShieldTimeUITolerance;
    public bool PvpEnemyCostFromLeague;
    public int PvpShieldWarningPromptTime;
    public int PvpSpinsPerUnload;
    public int DailyStarsNeeded;

    // Connectivity and inactivity
    public bool ProcessConnectivity;
    public float RetryConnectivityDelay;
    public int InactivityTimeOutSeconds;
    public bool InactivityTouchFirst;

    // Invitations
    public int InviteRewardAtLevel;
    public int InviteCodeLength;
    public float InviteMediaWaitTimeout;
    public int InviteEnabledSocialPlatformsMask;
    public string InviteAppLink = "";
    public string InviteFBPostImage = "";

    // Remote log and analytics events
    public string RlogIp = "";
    public int RlogPort;
    public string[] RlogIds = [];
    public float RlogThreshold;
    public string[] RlogInclude = [];
    public string[] RlogExclude = [];
    public int RlogFlags;
    public int RlogQSize;
    public int RlogQDrain;
    public string[] RlogTestAdrs = [];
    public int FeedbackLen;
    public long EventInhibitMask;
    public long EventThrottleMask;
    public float EventThrottle;
    public bool EventCpTutOnly;

    // Leaderboards
    public float LeaderboardsValidDuration_Leaderboard;
    public float LeaderboardsValidDuration_League;
    public string[] LeaderboardsContentList = [];
    public string[] LeaderboardsHOF_Content = [];
    public int LeaderboardsNotifyVersion_HallOfFame;
    public string[] LeaderboardsCartelTrophyRewards = [];
    public int LeaderboardsCartelTrophyNumber;
    public int LeaderboardsMinPlayerVisibilityLevel;

    // Daily login, constant and retention rewards
    public bool ShowPrintFactory_iOS;
    public bool ShowPrintFactory_Android;
    public float DailyLoginMinHours;
    public float DailyLoginMinProgression;
    public float DailyLoginSwipeIncrement;
    public float DailyLoginSwipeDecrement;
    public float DailyLoginSwipeDistanceInches;
    public bool ConstantRewardsActive;
    public string[] ConstantRewardsVisibilityCriteria = [];
    public int RbaseSpinFrequency;
    public MetaABTestString[] DailyLoginRewards = [];
    /// <summary>
    /// If a hint is to go with a reward, both tests need equally many alternatives in the same
    /// order, as each picks for itself: the number 50 takes the second of two, but the third of
    /// four.
    /// </summary>
    public MetaABTestString[] DailyLoginRewardHints = [];
    /// <summary>
    /// Off until an alternative is chosen. Text goes through bool.Parse, which takes true and false
    /// in upper or lower case and throws on 1 or 0. With "true?false" numbers below 50 get true,
    /// the others false.
    /// </summary>
    public MetaABTestBool EnablePushLoginRewards = new();
    public int PushLoginRewardRepeatHours;
    public int FreeGemsMissionWinsRequired;
    public int BargeMax;

    // Damage and combat
    public int[] AbilityCardMasteryColours = [];
    public float[] AbilityWeaponScalingRemap = [];
    /// <summary>
    /// Starts at 0 and not at 1, so whatever is multiplied by it before ConcreteABTests has run
    /// becomes 0.
    /// </summary>
    public MetaABTestFloat DamagePlayerScale = new();
    public MetaABTestFloat DamageEnemyScale = new();
    public string[] DamageElementNames = [];
    public int[] DamageRedFactors = [];
    public int[] DamageBlueFactors = [];
    public int[] DamageGreenFactors = [];
    public int[] DamagePurpleFactors = [];
    public int[] DamageYellowFactors = [];
    /// <summary>
    /// A factor for golden seats, handed out by SeatBoosts: 1.5 turns an attack of 200 into 300, 1
    /// changes nothing, and 0, where it starts, leaves none. Other seats get 1 whatever stands
    /// here.
    /// </summary>
    public float GoldSquadAttackBoost;
    /// <summary>
    /// SeatBoosts returns this one first and the attack second. Both are floats, so the compiler
    /// would not notice if they were swapped.
    /// </summary>
    public float GoldSquadHPBoost;
    public float AimAboveOff;
    public float AimAboveOn;

    // Gacha and event content
    public string[] GachaPackTypes_Premium = [];
    public string[] GachaPackTypes_Free = [];
    public string GachaContentURL = "";
    public string QuestEventContentURL = "";

    // Profile transfer
    public bool ProfTransferEnabled;
    public bool ProfTransferMakeBackup;
    public int ProfTransferSourceRoleMinLevel;
    public int ProfTransferSourceRoleMaxLevel;
    public int ProfTransferTargetRoleMinLevel;
    public int ProfTransferTargetRoleMaxLevel;
    public string[] ProfTransferPeekList = [];

    // Squads, heroes and troops
    public string[] SquadGroupList = [];
    public string[] SquadGroupListSortFields = [];
    public int[] SquadFullCard_ForcePose0 = [];
    public int[] SquadFullCard_ForcePose1 = [];
    public int[] SquadFullCard_ForcePose2 = [];
    public int[] SquadFullCard_ForceReducedScale = [];
    public int[] SquadFullCard_ForceRotation = [];
    public float SquadHPScalePerPrestige;
    public float SquadAPScalePerPrestige;
    /// <summary>
    /// Such a list can go to GemPrices.MissingCommoditiesToHard as payments in a row: with 100
    /// gold, costs of 80 and 50 leave 20 for the second, so 30 is lacking and priced.
    /// </summary>
    public CommodityAmount[] SquadGeneralSpinBuffCost = [];
    public int MaxGeneralBuffs;
    public float SquadEnableDragDelay;
    public string SquadVisibleCardIndices = "";
    public CommodityAmount[] SkillTreeReclaimCost = [];
    public int TroopMaxRequestMessageLength;
    public string[] DonateTroopRewards = [];
    public int DonateTroopLimit;
    public string[] TroopDonateList = [];
    public int TroopDelayBetweenServerChecks;
    public string[] TroopForcePose = [];
    public string[] WarFactroyResearchList = [];
    public float SwipeMinDragDistance;
    public float SwipeMinSwipeDistance;
    public float SwipeMinSwipeSpeed;

    // Home base and buildings
    public int HomeBaseMaxPossibleATK;
    public int HomeBaseMaxPossibleHP;
    public int BuildingGlobalMaxLimit;
    public string[] BuildingTypeFilters = [];
    public int BuildingOverloadTime;
    public string BuildingInfoBoosterColour = "";
    public string BuildingInfoAttributeColour = "";
    public float[] TurretRangeColour = [];
    public bool LayoutEditorEnabled;
    public int LayoutEditorUnlockLevel;
    public float MinimumCollapseDropRate;
    public float CollapseDropTime;
    /// <summary>
    /// From here on some numbers do not start at 0: without a key in the tweak file this one stays
    /// 2, and to get 0 the file has to say so.
    /// </summary>
    public float BuildingFocusBlendInTime = 2;
    public float BuildingFocusBlendOutTime = 1;
    public float CommodityProductionInterval = 60;
    public float CommodityCollectionFlushInterval = 1;
    public float LandscapingFlushInterval = 5;
    public int LandscapingFlushMaxRequests = 10;

    // Routes
    public string[] RouteGenerationSettings = [];
    public int RouteGenerationVersion = 1;
    public bool RouteDataNewFormat;
    public bool RouteForcedShuffleAnalyticsEvent;
    /// <summary>
    /// On unless the tweak file says false; the other plain switches here are off unless it says
    /// true.
    /// </summary>
    public bool RouteDataResetOnFormatError = true;
    public bool AlwaysUseRestrictedBuildingSet;
    /// <summary>
    /// Starts below FollowRouteMaxTime, 1 against 2. Nothing in this class compares the two, so a
    /// tweak file that sets either has to keep them in order.
    /// </summary>
    public float FollowRouteMinTime = 1;
    public float FollowRouteMaxTime = 2;
    public float RouteShuffleFlushInterval = 5;

    // Themes and weather
    public string[] ThemeNames = [];
    public string[] ThemeKeys = [];
    public string DefaultTheme = "";
    public string DefaultThemePVP = "";
    public string DefaultThemePVE = "";
    public List<string> ValidThemesPVP = [];
    public List<string> ValidThemesPVE = [];
    public List<string> ThemeAttributes = [];
    public List<string> WeatherAttributeMap = [];

    // Onboarding and hints
    public string[] OnboardingDefaultSkins = [];
    public string[] OnboardingSquadSelection = [];
    public float OnboardingPickSquadMaxHP;
    public float OnboardingPickSquadMaxATK;
    public int MinSquadLevelNagInterval;
    public int MinSquadPromoteNagInterval;
    public int MinHeroPointsNagInterval;
    public int MinGachaNagInterval;
    public int MinGoldNagInterval;
    public int MinEmptyPathNagInterval;
    public int MinInboxNagInterval;
    /// <summary>
    /// ConcreteABTests skips plain numbers, as they are value types. To let one differ by profile,
    /// make it a MetaABTestInt that starts with new(), not null; an int can still be filled from it
    /// through the implicit conversion.
    /// </summary>
    public int MinAnyNagInterval;
}
