/*
 * Runs the tabbed options screen. Awake binds each page to its tab and grid once; Begin and End
 * then start and stop all pages together, while Update reaches the one in currentPage. Tab clicks
 * come in through OnClickTab, which finishes any typing on the old page before it shows the new
 * one. Closing, by button or by back, is left to PageSettings, which may first have to ask about a
 * language.
 */
namespace Dravon;

/// <summary>The screen of the captain's profile, help, settings and links.</summary>
public sealed partial class MenuMode_Options : MenuMode
{
    internal const string SceneGroupID = "Options";

    const string ModeScene = "MenuScene_Options";

    readonly XUIButtonSet buttons = new();
    readonly XUITabBar tabBar = new();
    readonly PageSettings pageSettings = new();
    readonly PageSocial pageSocial = new();
    readonly OrderedDictionary<Page, PageBase> pageLookup = [];
    /// <summary>
    /// Keeps its value after End, which lets Begin return to the same tab.
    /// </summary>
    Page currentPage;

    /// <summary>Also the numbers of the tabs.</summary>
    public enum Page { None, Profile, Help, Settings, Social }

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static ProfileManager Profile => ProfileManager.Instance;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        buttons.Bind(root, "Button: Close", _ => OnClickClose());
        tabBar.SetEventHandler(OnClickTab);
        AddPage(Page.Profile, new PageProfile());
        AddPage(Page.Help, new PageHelp());
        AddPage(Page.Settings, pageSettings);
        AddPage(Page.Social, pageSocial);

        void AddPage(Page id, PageBase page)
        {
            // The names in the scene are built from the enum: Page.Help needs "Button: Tab Help"
            // and "Grid: Page Help". Renaming a member therefore means renaming both in the scene.
            tabBar.AddTabButton(root.Need<UIButton>($"Button: Tab {id}"), (int)id, XUITabBar.Position.Middle);
            page.Bind(root.Need<UIElement>($"Grid: Page {id}"));
            pageLookup.Add(id, page);
        }
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        // Coming back from the legal screen reopens the tab the player left; any other way in
        // starts at the profile.
        tabBar.SelectTab((int)(previousMode == (int)MenuModes.OptionsLegal ? currentPage : Page.Profile), force: true);
        buttons.InstallEventHandlers();
        foreach (var page in pageLookup.Values)
        {
            page.AddButtonHandlers();
            page.OnBegin();
        }

        tabBar.GetTabButtonUI((int)Page.Social)!.SetShown(pageSocial.HasLinks);
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        // Back does the same as the close button, including the question about the language. End
        // pops the same delegate.
        menu.PushBackButtonDelegate(OnClickClose);
        MenuController.ForceUIRootUpdate(ModeScene);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        // Page.None has no entry, so nothing is updated while no tab is chosen.
        if (pageLookup.TryGetValue(currentPage, out var page))
            page.Update();
    }

    public override void End(MenuController menu, int nextMode)
    {
        // Has to come before the pages end, as Section_Basic.CleanUp drops a name that hasn't been
        // handled.
        EndTyping();
        buttons.RemoveEventHandlers();
        menu.PopBackButtonDelegate(OnClickClose);
        foreach (var page in pageLookup.Values)
        {
            page.RemoveButtonHandlers();
            page.OnEnd();
        }

        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    /// <summary>
    /// Hidden pages hear of it too, so they are up to date when their tab is opened.
    /// </summary>
    protected override void OnCardsChanged()
    {
        base.OnCardsChanged();
        foreach (var page in pageLookup.Values)
            page.OnCardsChanged();
    }

    /// <summary>
    /// Goes through the settings whichever tab is open, because a picked language may be pending
    /// there.
    /// </summary>
    void OnClickClose() => pageSettings.OnClickClose();

    /// <summary>A name that was being typed on the page that goes counts.</summary>
    void EndTyping()
    {
        TextEntry.Current?.Close();
        // The page notices a closed entry in its Update. It is about to lose its turn, so it gets
        // this one right away.
        pageLookup.GetValueOrDefault(currentPage)?.Update();
    }

    void OnClickTab(int tabID)
    {
        // Comes before currentPage changes; afterwards the wrong page would get the update.
        EndTyping();
        currentPage = (Page)tabID;
        foreach (var (id, page) in pageLookup)
            page.SetActive(id == currentPage);
    }

    /// <summary>What one tab shows. All pages begin and end with the screen; only the shown one is updated.</summary>
    public abstract class PageBase
    {
        protected UIElement UiRoot { get; private set; } = null!;

        /// <summary>
        /// Each page has its own set, but the handlers come and go with the screen, not with the
        /// tab.
        /// </summary>
        protected XUIButtonSet Buttons { get; } = new();

        /// <summary>
        /// An override must call this before BindButton, which looks for its button under UiRoot.
        /// </summary>
        public virtual void Bind(UIElement root) => UiRoot = root;

        public virtual void OnBegin()
        {
        }

        public virtual void OnEnd()
        {
        }

        public virtual void Update()
        {
        }

        public virtual void OnCardsChanged()
        {
        }

        public virtual void AddButtonHandlers() => Buttons.InstallEventHandlers();

        public virtual void RemoveButtonHandlers() => Buttons.RemoveEventHandlers();

        public void SetActive(bool active) => UiRoot.SetShown(active);

        protected XUIButton BindButton(string name, Action onClick) => Buttons.Bind(UiRoot.Host, name, _ => onClick());
    }
}
