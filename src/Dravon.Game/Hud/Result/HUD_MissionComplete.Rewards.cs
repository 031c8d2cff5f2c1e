using Context = Dravon.MissionRewards.Context;

namespace Dravon;

public sealed partial class HUD_MissionComplete
{
    /// <summary>Counts the loot into its rows: the mission's own, then each bonus on top.</summary>
    sealed class MCStage_Rewards : MCStage
    {
        const float IntroGap = 0.5f, BonusHold = 0.5f, BounceDelay = 0.5f, PhaseHold = 0.75f;

        static readonly (Context Context, string Range)[] Phases =
        [
            (Context.Mission, "Resources"), (Context.Resource, "Bonus"),
            (Context.Vip, "VIPBonus"), (Context.League, "LeagueBonus"),
        ];

        readonly HUD_MissionComplete hud;
        readonly MissionRewards rewards;
        readonly Dictionary<string, ResourceItem> uiResourceRewards = [];
        Routine? updateGlobalCR;

        public MCStage_Rewards(HUD_MissionComplete hud, MissionRewards rewards)
        {
            (this.hud, this.rewards) = (hud, rewards);
            foreach (var commodity in rewards.Entries.Select(entry => entry.Commodity).Distinct())
                uiResourceRewards[commodity] = new ResourceItem(hud, commodity);
        }

        public override void Start() => updateGlobalCR = hud.Run(CountAll());

        public override void Update() => hud.UpdateChestPositionProxy();

        public override bool ForceSkip()
        {
            hud.Stop(updateGlobalCR);
            hud.TimelineAllRewards.SetToEndOfRange("mission");
            foreach (var (commodity, row) in uiResourceRewards)
                row.SkipTo(rewards.Total(commodity));
            hud.StopCollectFX();
            End();
            return false;
        }

        public override void Release()
        {
            foreach (var row in uiResourceRewards.Values)
                row.Release();
            hud.UiStackPanel_resourceItems.DestroyChildElements();
        }

        void End()
        {
            hud.UpdateCommodityValues(uncounted: new());
            hud.PlayChest("Outro");
            StageComplete = true;
        }

        Steps CountAll()
        {
            hud.PlayChest("Intro");
            foreach (var (context, range) in Phases)
            {
                // Stepped here, so that stopping this routine stops the phase.
                using var phase = UpdateRewards(context, range);
                while (phase.MoveNext())
                    yield return phase.Current;
            }

            End();
        }

        Steps UpdateRewards(Context context, string range)
        {
            var entries = rewards.Entries.FindAll(entry => entry.Context == context);
            if (entries.Count == 0)
                yield break;

            var isBonus = context != Context.Mission;
            var rows = entries.ConvertAll(entry => uiResourceRewards[entry.Commodity]);
            var time = hud.CountingTime(entries.Max(entry => entry.Amount));
            foreach (var (i, row) in rows.Index())
                row.Begin(entries[i].Amount, introDelay: isBonus ? null : i * IntroGap);

            var shown = Play(hud.TimelineAllRewards, $"Show{range}");
            yield return isBonus ? Wait.Seconds(BonusHold) : shown;

            var (bounceDelay, bouncing, sounding) = (BounceDelay, false, false);
            while (rows.Exists(row => !row.Done))
            {
                foreach (var row in rows)
                {
                    if (!row.Count(time) || sounding)
                        continue;

                    hud.PlayCollectFX();
                    sounding = true;
                }

                yield return Wait.EndOfFrame;
                if (bounceDelay >= 0 && (bounceDelay -= Clock.Delta) < 0)
                    bouncing = hud.PlayChest("BounceLoop");
            }

            rows.ForEach(row => row.StopEffect());
            while (bouncing && !IsOver(hud.chestTimelineController!, "BounceLoop"))
                yield return Wait.EndOfFrame;
            hud.PlayChest("BounceHold");
            hud.StopCollectFX();
            yield return Wait.Seconds(PhaseHold);

            hud.TimelineAllRewards.PlayRange($"Hide{range}");
            rows.ForEach(row => row.HideBonus());
        }

        /// <summary>The row of one kind of goods.</summary>
        sealed class ResourceItem
        {
            readonly HUD_MissionComplete hud;
            readonly SceneObject made;
            readonly UITextBlock uiTextBlock_amount, uiTextBlock_bonus;
            readonly UIImage uiImage_icon;
            readonly TimelineController timelineController;
            readonly CommodityEffectInfo? collectFX;
            ParticleEffect? effect;

            /// <summary>What earlier phases brought, what this one brings, and how much of that is shown.</summary>
            long before, amount, counted;

            float progress;
            float? introDelay;
            bool introducing, flowing;

            public ResourceItem(HUD_MissionComplete hud, string commodity)
            {
                this.hud = hud;
                made = hud.PartsOf(commodity).Row.Copy(hud.Host);
                made.Name += $" {commodity}";
                uiTextBlock_amount = made.Need<UITextBlock>("TextBlock:ItemAmount");
                uiTextBlock_bonus = made.Need<UITextBlock>("TextBlock:ItemBonus");
                uiImage_icon = made.Need<UIImage>("Image:Item");
                timelineController = made.Need<TimelineController>("Timeline Controller");
                collectFX = hud.CommodityCollectFX.Find(info => info.Commodity == commodity);
                uiTextBlock_amount.Text = "0";
                hud.UiStackPanel_resourceItems.AddChild(made.Need<UIGrid>("Grid:Root"));
            }

            public bool Done => progress >= 1;

            /// <param name="introDelay">Null for a bonus, which has no intro and shows above the goods.</param>
            public void Begin(long more, float? introDelay)
            {
                (before, amount, progress, this.introDelay) = (before + amount, more, 0, introDelay);
                uiTextBlock_bonus.SetDrawn(introDelay == null);
                uiTextBlock_bonus.FontColour = MenuMode_Helpers.ColourGain;
                Show(0);
            }

            /// <param name="time">What the whole count takes.</param>
            /// <returns>False while it waits for its intro.</returns>
            public bool Count(float time)
            {
                if ((introDelay -= Clock.Delta) <= 0)
                    (introDelay, introducing) = (null, timelineController.PlayRange("Show"));
                introducing = introducing && !timelineController.RangeComplete("Show");
                if (introDelay != null || introducing)
                    return false;

                if (!flowing)
                    StartEffect();
                progress = amount == 0 ? 1 : MathF.Min(1, progress + Clock.Delta / time);
                if ((long)Math.Round(amount * (double)progress) is var now && now != counted)
                    Show(now);
                return true;
            }

            public void SkipTo(long total)
            {
                if (timelineController.ActiveRange?.Identifier != "Show")
                    timelineController.PlayRange("Show");
                (before, amount) = (0, total);
                Show(total);
                HideBonus();
                StopEffect();
            }

            public void HideBonus() => uiTextBlock_bonus.SetDrawn(false);

            public void StopEffect()
            {
                flowing = false;
                effect.Alive?.EnableEmission(false);
            }

            public void Release()
            {
                Pooled.Release(effect.Alive?.Host);
                Destroy(made);
            }

            void Show(long part)
            {
                counted = part;
                uiTextBlock_amount.Text = MenuMode_Helpers.FormatNumber(before + part);
                uiTextBlock_amount.FontColour = before + amount < 0 ? MenuMode_Helpers.ColourLoss : Colour.White;
                uiTextBlock_bonus.Text = part == amount ? "" : $"+{MenuMode_Helpers.FormatNumber(amount - part)}";
            }

            void StartEffect()
            {
                flowing = true;
                if (collectFX == null || amount == 0)
                    return;

                if (effect == null)
                {
                    effect = MenuMode_Helpers.PlayEffect(
                        UIManager.Definition == UIDefinition.HD ? collectFX.EffectHD : collectFX.EffectSD,
                        hud.chestPositionerProxy, uiImage_icon.Host, simple: false, Layers.User_QORUI)
                        .Alive?.Below<ParticleEffect>();
                    foreach (var attractor in effect.Alive?.Host.AllBelow<ParticlePositionAttractor>() ?? [])
                        attractor.Linear = true;
                }

                effect.Alive?.EnableEmission(true);
                if (collectFX.SoundFX != "")
                    Audio.Post(collectFX.SoundFX);
            }
        }
    }
}
