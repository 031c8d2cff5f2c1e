namespace Dravon;

/// <summary>How the dialogs that arm a building write an attribute's figures and price.</summary>
static class DefenceFacts
{
    extension(UIVariableDecorator line)
    {
        public void ShowAttack(int damagePerSecond, DamageElement element)
        {
            MenuMode_Helpers.GetDamageSpriteAndColour(element, out var icon, out _);
            Show(line, "TROOPS_Info_Stat_Attack", icon, MenuMode_Helpers.FormatFPNumber(damagePerSecond));
        }

        public void ShowHitPoints(string key, int hitPoints) =>
            Show(line, key, "Icon_HP", MenuMode_Helpers.FormatNumber(hitPoints));
    }

    extension(XUIPurchaseButton button)
    {
        /// <summary>What it costs to fill a slot that holds so much; an attribute without a price is free.</summary>
        public void ShowLoadPrice(AttributeCardDefinition attribute, int ammoLeft, string headingKey)
        {
            var price = BuildingAmmo.ReloadPrice(attribute, ammoLeft, ProfileManager.Instance.Rules)
                .FirstOrDefault(CommodityAmount.Gems(0));
            button.PopulateForCommodity(price, TextManager.Msg(headingKey));
        }
    }

    static void Show(UIVariableDecorator line, string key, string icon, string value)
    {
        line.Initialise(TextManager.Msg(key), icon, () => value);
        line.Refresh();
    }
}
