namespace Dravon;

// Each effect changes one property of one element, and knows a value for each state.
public sealed partial class XUIButtonHelper
{
    /// <summary>One part of a button's look.</summary>
    public abstract class FXItemBase(UIElement targetUI)
    {
        public UIElement TargetUI => targetUI;

        /// <summary>Shows what the element looked like when the effect was made.</summary>
        public abstract void Revert();

        /// <summary>Takes the element's present value as the one that the states work from.</summary>
        public virtual void Refresh()
        {
        }

        public abstract void Apply(ButtonState state);

        protected static T[] ForAllStates<T>(T value) => [.. Enumerable.Repeat(value, (int)ButtonState.__NumberOf)];

        protected static Vector2[] Scales(float pressed) => [Vector2.One, new(pressed), Vector2.One, Vector2.One];

        protected void MarkPressed(ButtonState state) =>
            (TargetUI as UIBorder).Alive?.SetMaterialPressed(state != ButtonState.Default);
    }

    /// <summary>Swaps the sprite of a border or an image.</summary>
    public sealed class FXAtlasItem : FXItemBase
    {
        readonly AtlasState original;
        readonly AtlasState[] states;

        FXAtlasItem(UIElement target, string? pressed, string? disabled)
            : base(target)
        {
            original = Shown;
            states = ForAllStates(original);
            Offer(ButtonState.Pressed, pressed);
            Offer(ButtonState.Disabled, disabled);
        }

        AtlasState Shown
        {
            get => TargetUI switch
            {
                UIBorder border => new(border.Atlas, border.AtlasSprite),
                UIImage image => new(image.Atlas, image.AtlasSprite),
                _ => new(null, ""),
            };
            set
            {
                if (TargetUI is UIBorder border)
                    (border.Atlas, border.AtlasSprite) = value;
                else if (TargetUI is UIImage image)
                    (image.Atlas, image.AtlasSprite) = value;
            }
        }

        /// <summary>A state whose sprite the atlas lacks keeps the element's own.</summary>
        public static FXAtlasItem? Create(UIElement? target, string? pressed, string? disabled) =>
            target == null ? null : new(target, pressed, disabled);

        public override void Revert()
        {
            Shown = original;
            MarkPressed(ButtonState.Default);
        }

        public override void Apply(ButtonState state)
        {
            Shown = states[(int)state];
            MarkPressed(state);
        }

        /// <returns>Whether any state had another sprite.</returns>
        public bool SetAllStates(AtlasState sprite)
        {
            var changed = states.AsSpan().ContainsAnyExcept(sprite);
            Array.Fill(states, sprite);
            return changed;
        }

        void Offer(ButtonState state, string? sprite)
        {
            if (sprite != null && original.Atlas != null && original.Atlas.GetSpriteIndex(sprite) >= 0)
                states[(int)state] = original with { Sprite = sprite };
        }

        public readonly record struct AtlasState(UIAtlas? Atlas, string Sprite);
    }

    /// <summary>Brightens, darkens or replaces the colour of a border, an image or a text.</summary>
    public sealed class FXColourItem : FXItemBase
    {
        readonly ColourState?[] states;
        readonly Colour original;
        Colour colour;

        FXColourItem(UIElement target, ColourState?[] states)
            : base(target)
        {
            this.states = states;
            original = colour = Shown.WithAlpha(1);
        }

        Colour Shown
        {
            get => TargetUI switch
            {
                UIBorder border => border.VertexColour,
                UIImage image => image.VertexColour,
                UISystemText text => text.FontColour,
                UITextBlock block => block.FontColour,
                _ => Colour.Black,
            };
            set
            {
                if (TargetUI is UIBorder border)
                    border.VertexColour = value;
                else if (TargetUI is UIImage image)
                    image.VertexColour = value;
                else if (TargetUI is UISystemText text)
                    text.FontColour = value;
                else if (TargetUI is UITextBlock block)
                    block.FontColour = value;
            }
        }

        public static FXColourItem? Create(UIElement? target, ColourState? pressed, ColourState? disabled) =>
            target == null ? null : new(target, [null, pressed, disabled, null]);

        public override void Revert()
        {
            Shown = original;
            MarkPressed(ButtonState.Default);
        }

        public override void Refresh() => colour = Shown;

        public override void Apply(ButtonState state)
        {
            Shown = states[(int)state]?.Apply(colour) ?? colour;
            MarkPressed(state);
        }

        /// <summary>What one state makes of the element's own colour.</summary>
        public sealed class ColourState()
        {
            readonly Mode mode;
            readonly Colour preset = Colour.Black;
            readonly float scaler = 1;

            public ColourState(Colour preset)
                : this() => (mode, this.preset) = (Mode.Preset, preset);

            public ColourState(float scaler)
                : this() => (mode, this.scaler) = (Mode.Scaler, scaler);

            public enum Mode { None, Preset, Scaler }

            public Colour Apply(Colour own) => mode switch
            {
                Mode.Preset => preset,
                Mode.Scaler => (own * scaler).WithAlpha(own.A),
                _ => own,
            };
        }
    }

    /// <summary>Shows or hides an element.</summary>
    public sealed class FXVisibilityItem(UIElement target, UIElement.VisibilityType[] states) : FXItemBase(target)
    {
        readonly UIElement.VisibilityType original = target.Visibility;

        public static FXVisibilityItem? Create(UIElement? target, UIElement.VisibilityType[] states) =>
            target == null ? null : new(target, states);

        public override void Revert() => TargetUI.Visibility = original;

        public override void Apply(ButtonState state) => TargetUI.Visibility = states[(int)state];
    }

    /// <summary>Switches an element's object on or off.</summary>
    public sealed class FXActiveStateItem(UIElement target, bool[] states) : FXItemBase(target)
    {
        readonly bool original = target.Host.Active;

        public static FXActiveStateItem? Create(UIElement? target, bool[] states) =>
            target == null ? null : new(target, states);

        public override void Revert() => TargetUI.Host.Active = original;

        public override void Apply(ButtonState state) => TargetUI.Host.Active = states[(int)state];
    }

    /// <summary>Sets an element's scale at once.</summary>
    public sealed class FXScaleItem(UIElement target, Vector2[] states) : FXItemBase(target)
    {
        readonly Vector2 original = target.Scale;

        public static FXScaleItem? Create(UIElement? target, float pressedScale) =>
            target == null ? null : new(target, Scales(pressedScale));

        public override void Revert() => TargetUI.Scale = original;

        public override void Apply(ButtonState state) => TargetUI.Scale = states[(int)state];
    }

    /// <summary>Eases an element to the scale of its state.</summary>
    public sealed class FXTweenScaleItem(UIElement target, Vector2[] states, float time, float delay)
        : FXItemBase(target)
    {
        readonly Vector2 original = target.Scale;
        readonly Func<float, float> easeToPressed = Ease.OutCubic;
        readonly Func<float, float> easeFromPressed = Ease.InCubic;
        Tween? tween;

        public static FXTweenScaleItem? Create(
            UIElement? target, float pressedScale, float time = 0.2f, float delay = 0.1f) =>
            target == null ? null : new(target, Scales(pressedScale), time, delay);

        public void SetValues(float pressedScale, float tweenDelay, float tweenTime) =>
            (states[(int)ButtonState.Pressed], delay, time) = (new(pressedScale), tweenDelay, tweenTime);

        public override void Revert()
        {
            tween?.Cancel();
            tween = null;
            TargetUI.Scale = original;
        }

        public override void Apply(ButtonState state)
        {
            tween?.Cancel();
            tween = Tween
                .Value(TargetUI.Host, TargetUI.Scale, states[(int)state], time, scale => TargetUI.Scale = scale)
                .Delay(delay)
                .Ease(state == ButtonState.Pressed ? easeToPressed : easeFromPressed)
                .Then(() => tween = null);
        }
    }
}
