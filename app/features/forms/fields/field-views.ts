import type { Component } from 'vue'
import BabyPuruField from './BabyPuruField.vue'
import ChoiceField from './ChoiceField.vue'
import NumberField from './NumberField.vue'
import SleepField from './SleepField.vue'
import TextTagField from './TextTagField.vue'
import TimeField from './TimeField.vue'
import TimeRangeField from './TimeRangeField.vue'

/**
 * What draws each kind of field: one row of a list, which gets its field as `form`, and as `entry` the form that the
 * field is part of. All that is entered lies in `form`; a timer stores it at once with `entry.save()`.
 */
export const fieldViews: Partial<Record<string, Component>> = {
  baby_puru: BabyPuruField,
  date_time: TimeField,
  muti_radio: ChoiceField,
  number_input: NumberField,
  radio: ChoiceField,
  sleep: SleepField,
  text_tag: TextTagField,
  time_start_and_end: TimeRangeField,
}
