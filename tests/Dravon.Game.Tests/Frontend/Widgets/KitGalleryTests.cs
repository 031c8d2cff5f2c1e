using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Leaves pictures of the shared templates in artifacts/pictures, as kit-*.png.</summary>
public sealed class KitGalleryTests
{
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1080, 1920)]
    public void Every_template_is_drawn_and_a_model_stays_inside_its_list(int width, int height)
    {
        var options = new LoopOptions
        {
            Content = [Repository.Content, Repository.Samples],
            PictureSize = (width, height),
        };
        using var game = new PlayedGame(PreparedPlayers.Captain, pictures: true, options: options);
        game.WaitForFrontEnd();
        SceneObject.Named("UIRoot:PlayerStats")!.Active = false; // its badges' models would show through the pages

        var page = SquadPage(game, out var stats);
        game.Loop.StepUntil(Updating(stats.Update), 60);
        Picture("squad");
        game.Driver.Tap("Button: Sort");
        game.Loop.Step(60);
        game.Driver.Tap("Button: Sort");
        Picture("sorted", steps: 70);
        page.Active = false;

        page = PartsPage(out var icons);
        game.Loop.Step(10);
        var list = page.Need<UIScrollViewer>("Buildings");
        list.SetTargetPosition(new(0, UIUtility.AdjustForDefinition(-90f), 0), immediate: true);
        Picture("parts");
        AssertModelsChangeOnly(UIUtility.CalculateRenderRect2(list, uiSpace: true));
        page.Below<TimelineController>("CloudWipe TimelineController")!.PlayRange("In");
        Picture("clouds-closing", steps: 15);
        Picture("clouds");
        page.Active = false;

        page = KitGallery.Show("Popup");
        Picture("popup", steps: 70);
        page.Active = false;

        page = UpgradePage();
        Picture("dialog");
        page.Get<GalleryDialog>()!.PlayClosing();
        game.WaitUntil(() => page == null, "the dialog's end");

        ModalPurchaseResourceDialog.OfferShortfall(
            () => [new(Commodities.Gold, 900_000), new(Commodities.Oil, 500_000)], null);
        PictureAndBack("resources");
        ModalPurchasePromptDialog.FetchDialog()!.SetCloseHandler(null);
        ModalPurchasePromptDialog.FetchDialog()!.InvokeDialogForCommodity(
            "All builders are busy", "Finish the gold mine now to free one?", CommodityAmount.Gems(12), "Finish now");
        PictureAndBack("prompt");
        XUIPurchaseButton.PromptForConfirmation(CommodityAmount.Gems(250), null, null);
        PictureAndBack("confirmation");
        ModalGenericDialog.FetchDialog()!.InvokeDialog(
            "A gift", "These are yours.", "Thanks", ["squad0003_2_7", "commodityGem:20", "commodityVIP:250"]);
        PictureAndBack("message");
        ModalPurchaseListDialog.InvokeAsync(
            [Offer("Room for one more", "commodityGold:12000"), Offer("A golden bunk", "commodityGem:40")],
            addSeparators: true, "Barracks", null, "Later", () => { }, "All", () => { });
        PictureAndBack("list");
        ModalRecorderDialog.InvokeAsync();
        PictureAndBack("recorder");
        Assert.True(game.Problems.Count == 0, string.Join("\n", game.Problems.Distinct()));

        void Picture(string name, int steps = 40)
        {
            game.Loop.Step(steps);
            game.Driver.Screenshot($"kit-{name}-{width}.png");
        }

        void PictureAndBack(string name)
        {
            Picture(name);
            game.Driver.Back();
            game.Loop.Step(20);
        }

        void AssertModelsChangeOnly(Rect window)
        {
            var with = game.Loop.Picture();
            icons.ForEach(icon => icon.Release());
            game.Loop.Step();
            var without = game.Loop.Picture();
            var toPixels = width / UIManager.AspectCorrecUIReferenceSize.Width;
            var changed = Enumerable.Range(0, height)
                .Where(y => Enumerable.Range(0, width).Any(x => with.GetPixel(x, y) != without.GetPixel(x, y)))
                .Select(y => height - 1 - y)
                .ToList();
            Assert.InRange(changed.Min(), window.Y * toPixels - 1.5f, window.Y * toPixels + 1.5f);
            Assert.InRange(changed.Max(), window.Y * toPixels, window.YMax * toPixels + 1.5f);
        }
    }

    static Func<bool> Updating(Action update) => () =>
    {
        update();
        return false;
    };

    static ModalPurchaseListDialog.PurchaseItem Offer(string prompt, string price) => new()
    {
        GoPanel = Packaged.Load<SceneObject>("Assets/Interface/Widgets/PurchasePanel"),
        PromptText = prompt,
        Price = CommodityAmount.Parse(price),
    };

    static SceneObject SquadPage(PlayedGame game, out XUIStatPanel stats)
    {
        var page = KitGallery.Show("Squad");
        var tabs = new XUITabBar();
        for (var tab = 1; tab <= 3; tab++)
        {
            tabs.AddTabButton(page.Need<UIButton>($"Tab {tab}"), tab, XUITabBar.Position.Middle);
            tabs.SetTabButtonName(tab, $"{tab}");
        }

        tabs.SelectTab(1);
        tabs.ShowTabButtonNotification(3, pending: true);
        foreach (var (slot, card) in game.Player.Cards(CardTypes.Squad).Take(4).Index())
        {
            var tile = new XUIMiniSquadCard();
            tile.Bind(page.Need($"Slot {slot}"));
            tile.Populate(card);
        }

        stats = new();
        stats.Bind(page.Need<UIGrid>("StatPanel"));
        stats.Setup(100, 100, onlyMaxOnAllValues: false, "");
        stats.Populate(
            new Dictionary<DamageElement, float> { [DamageElement.RED] = 30, [DamageElement.BLUE] = 20 },
            Enum.GetValues<DamageElement>().Distinct().ToDictionary(element => element, _ => 30f));
        GalleryCollection.On(page).List.Populate(
            new Dictionary<string, List<MetaCard>> { ["All"] = KitGallery.Cards(36) });
        return page;
    }

    static SceneObject PartsPage(out List<UIBuildingIcon> icons)
    {
        var page = KitGallery.Show("Parts");
        var header = new XUIHeaderStrip();
        header.Bind(page.Need<UIBorder>("HeaderStrip"));
        header.SetName("Pip", useSystemFont: false);
        header.ShowType("Deckhand");
        header.ShowNumber("No. 1");
        header.ShowImage1(MenuController.Instance.UiAtlases!.AtlasUIElements, "Icon_Skill_Light");
        header.ShowPrestigeImage(2);
        header.ShowMenu(null);

        Action<XUIMiniSquadCard>[] looks =
        [
            tile => tile.Populate("squad0001_6_30", prestigeLevel: 2, generalStar: 3),
            tile => tile.Populate(new FriendlyIDData("squad0020_1_1:4"), showRank: true, showATK: true),
            tile => tile.Populate("commodityGold:12500", showRank: true, showATK: true),
            tile => tile.Populate("commodityVIP:250", showRank: true, showATK: true),
            tile => tile.PopulateAsRarityCard(CardRarity.SuperLegendary, "2"),
            tile => tile.PopulateAsColourCard(DamageElement.GREEN, "3"),
            tile => tile.PopulateAsMystery(),
            tile => tile.PopulateAsEmpty(),
            tile => Member(tile, "squad0007_1_1").ShowHP(33.2f, 100),
            tile => Member(tile, "squad0030_1_1").SetGreyedOut(true),
        ];
        foreach (var look in looks)
        {
            var tile = new XUIMiniSquadCard();
            page.Need<UIWrapPanel>("Tiles").AddChild(tile.CreateAndBind().Get<UIElement>());
            tile.SetSizeFromWidth(114);
            look(tile);
        }

        foreach (var sign in new[] { "Info", "Rotate", "Raise", "Reload", "Shuffle" })
        {
            var button = Template("ContextButton", page.Need("Actions"));
            button.Need<UIImage>("Image").AtlasSprite = $"Icon_{sign}";
            button.Need<UITextBlock>("TextBlock").Text = sign;
        }

        var info = new XUIMiniSquadInfoCard();
        info.Bind(page.Need("MiniSquadInfoCard"));
        info.Populate(KitGallery.Cards(3)[2]);
        info.SetDeltaText("+120", "+14");

        var bar = new XUIProgressBar();
        bar.Bind(page.Need<UIGrid>("ProgressBar"));
        bar.SetRange(0, 2000);
        bar.SetValue(1240);
        bar.Update();

        icons = [];
        foreach (var id in new[] { "buildingGoldMine_5", "buildingHQ_2" })
        {
            var stage = Template("ModelStage", page.Need("Buildings").Need("StackPanel:Content"));
            icons.Add(IconOf(id, stage));
        }

        return page;

        static XUIMiniSquadCard Member(XUIMiniSquadCard tile, string id)
        {
            tile.Populate(id, showRank: true, showATK: true);
            return tile;
        }
    }

    static SceneObject UpgradePage()
    {
        var page = KitGallery.Show("Upgrade");
        page.Get<GalleryDialog>()!.PlayOpening();
        IconOf("buildingHQ_6", page);
        page.Need<UICommodityAmount>("Amount").Commodity = new(Commodities.Oil, 9_000_000);
        page.Need<UICommodityAmount>("AmountLarge").Commodity = new(Commodities.Elixir, 1);
        page.Need<UIVariableDecorator>("Hit points").Initialise("Hit points", "Icon_HP", () => "12,300", () => "2,100");
        page.Need<UIVariableDecorator>("Stores").Initialise("Stores", "Icon_PKG", () => "60,000");
        foreach (var (name, price) in new[] { ("Finish", "commodityGem:212"), ("Upgrade", "commodityGold:350000") })
        {
            var button = new XUIPurchaseButton();
            button.Bind(page.Need<UIButton>(name), null);
            button.PopulateForCommodity(CommodityAmount.Parse(price), name);
        }

        return page;
    }

    static SceneObject Template(string name, SceneObject parent) =>
        Packaged.Load<SceneObject>($"Assets/Interface/Widgets/{name}")!.Copy(parent);

    static UIBuildingIcon IconOf(string id, SceneObject stage)
    {
        var building = CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(id)!;
        return new(building.IconAssetKey(), stage.Need("Image:Type"), 15, building.ModelSize, new(0, -10, 180), true);
    }
}
