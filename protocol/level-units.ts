/** Units of what is: whoever weighs himself twice doesn't weigh twice as much. Values in all others are added up. */
export const levelUnits: ReadonlySet<string> = new Set(['kg', 'cm', '℃', 'mmol/L', 'mmHg', '次/分', '%', '分'])
