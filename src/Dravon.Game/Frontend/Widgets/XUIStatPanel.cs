using Values = System.Collections.Generic.IReadOnlyDictionary<Dravon.Cards.DamageElement, float>;

namespace Dravon;

/// <summary>Two bars, attack and health, in which each element has its share. Its owner updates it.</summary>
public sealed class XUIStatPanel
{
    const float Idle = -1;

    /// <summary>Animations per second.</summary>
    const float AnimTimeScaler = 3;

    Chart? attack, health;
    UIButton? uiButtonToolTip;
    TimelineController? maxTimelineController;
    string? toolTipText;
    bool onlyMaxOnAllValues;
    float animTimer = Idle;

    public void Bind(UIElement uiStatPanel)
    {
        var host = uiStatPanel.Host;
        (attack, health) = (new(host, "ATK"), new(host, "HP"));
        maxTimelineController = host.Need<TimelineController>("MSC_MAX_Text");
        uiButtonToolTip = host.Need<UIButton>("Button: ToolTip");
        uiButtonToolTip.ResetAllEvents();
        uiButtonToolTip.OnReleaseEvent += OnClickToolTip;
    }

    /// <summary>Begins a new comparison, with empty bars.</summary>
    /// <param name="onlyMaxOnAllValues">Whether the mark needs both bars full, or either.</param>
    public void Setup(float maximumATK, float maximumHP, bool onlyMaxOnAllValues, string? toolTipText)
    {
        (this.onlyMaxOnAllValues, this.toolTipText, animTimer) = (onlyMaxOnAllValues, toolTipText, Idle);
        attack?.Reset(maximumATK);
        health?.Reset(maximumHP);
        ShowMax(false);
    }

    /// <summary>The bars move there from where they stand.</summary>
    public void Populate(Values currentATK, Values currentHP)
    {
        ShowMax(false);
        attack?.AimAt(currentATK);
        health?.AimAt(currentHP);
        animTimer = 0;
    }

    public void Update()
    {
        if (animTimer < 0 || attack == null || health == null)
            return;

        animTimer += Clock.Delta * AnimTimeScaler;
        attack.Draw(animTimer);
        health.Draw(animTimer);
        if (animTimer < 1)
            return;

        animTimer = Idle;
        ShowMax(onlyMaxOnAllValues ? attack.Full && health.Full : attack.Full || health.Full);
    }

    void ShowMax(bool on) => maxTimelineController.Alive?.PlayRange(on ? "MAXON" : "MAXOFF");

    void OnClickToolTip(UIControl control)
    {
        if (!string.IsNullOrEmpty(toolTipText))
            ModalToolTipDialog.ShowTip(control, toolTipText);
    }

    /// <summary>Every bar starts at the left edge; the shorter ones lie in front.</summary>
    sealed class Chart
    {
        /// <summary>A stack that is short of the maximum must never look full.</summary>
        const float ShortOfFull = 0.9f;

        static readonly DamageElement[] FrontToBack =
            [DamageElement.BLUE, DamageElement.GREEN, DamageElement.PURPLE, DamageElement.RED, DamageElement.YELLOW];

        readonly UIElement trough;
        readonly Stat[] stats;
        float maximum;

        public Chart(SceneObject panel, string name)
        {
            trough = panel.Need<UIGrid>($"Grid: {name} Bars");
            stats = Array.ConvertAll(
                FrontToBack,
                element => new Stat(element, trough.Host.Need<UIBorder>($"Border: {name} {element.ColourWord}")));
            foreach (var (index, stat) in stats.Index())
                stat.Ui.ZIndex = stats.Length - index;
        }

        public bool Full { get; private set; }

        public void Reset(float newMaximum)
        {
            (maximum, Full) = (newMaximum, false);
            foreach (var stat in stats)
                (stat.Current, stat.Start, stat.End, stat.Ui.Width) = (0, 0, 0, 0);
        }

        public void AimAt(Values values)
        {
            var sum = FrontToBack.Sum(element => values.GetValueOrDefault(element));
            Full = maximum > 0 && (sum > maximum || Maths.Near(sum, maximum));
            var scale = Full ? maximum / sum : ShortOfFull;
            foreach (var stat in stats)
                (stat.Start, stat.End) = (stat.Current, values.GetValueOrDefault(stat.Element) * scale);
        }

        public void Draw(float progress)
        {
            // Its own width, not that on the screen: a dialog is still popping up while its bars grow.
            var widthOfOne = maximum > 0 ? trough.RenderSize.Width / UIManager.DefinitionScalar / maximum : 0;
            var sum = 0f;
            foreach (var stat in stats)
            {
                sum += stat.Current = Maths.Lerp(stat.Start, stat.End, progress);
                stat.Ui.Width = sum * widthOfOne;
            }
        }
    }

    sealed record Stat(DamageElement Element, UIBorder Ui)
    {
        public float Current, Start, End;
    }
}
