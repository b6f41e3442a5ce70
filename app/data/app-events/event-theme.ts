/** The user chose the light or the dark look, or that of the phone. */
export class EventTheme {}
