namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The member cheers in a flash of light, and the camera comes close and shakes.</summary>
    sealed class LevelUpFlash(TimelineController levelUpEffect, StageCamera view)
    {
        const float FlashInterval = 0.25f, FlashSeconds = 2, FirstShake = 0.05f, ShakeDecay = 0.75f;

        float levelUpEffectsTimeout, levelUpShake;

        public void Begin(CharacterViewer viewer, MetaCard? card)
        {
            (levelUpEffectsTimeout, levelUpShake) = (0, FirstShake);
            PlayLevelUpEffects(viewer, card);
        }

        /// <summary>Called in every step, it flashes four times a second, and shakes less each time.</summary>
        public void PlayLevelUpEffects(CharacterViewer viewer, MetaCard? card)
        {
            if ((levelUpEffectsTimeout -= Clock.Delta) >= 0)
                return;

            levelUpEffect.Host.Active = false; // its bursts begin when they are switched on
            levelUpEffect.Host.Active = true;
            levelUpEffect.PlayRange(0, FlashSeconds, TimelineRange.EndAction.Pause, default, forceUpdate: true);
            if (card != null)
                levelUpEffect.Get<MaterialColorTintMessage>().Alive?.SetElement(SquadCardDefinition.GetATKType(card));

            viewer.SetLevelUpTrigger();
            view.ShowCheer(levelUpShake);
            (levelUpEffectsTimeout, levelUpShake) = (FlashInterval, levelUpShake * ShakeDecay);
        }

        public void Hide() => levelUpEffect.Host.Active = false;
    }
}
