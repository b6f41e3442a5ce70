import { toMap, toModels, toText, type JsonMap } from '#app/base/json.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { BabyPuruFrom, SleepForm } from './payload-forms.ts'
import { PromptsForm } from './prompts-form.ts'
import { TextTagFrom } from './text-tag-from.ts'

/** The kinds of field that need more than a `PromptsForm`. */
const classes: Partial<Record<string, typeof PromptsForm>> = {
  sleep: SleepForm,
  baby_puru: BabyPuruFrom,
  text_tag: TextTagFrom,
}

export function newPromptsFormFromJson(json: JsonMap): PromptsForm {
  const form = new (classes[toText(json.form_text_type) ?? ''] ?? PromptsForm)(json)
  form.formList = toModels(json.form_list, newPromptsFormFromJson)
  return form
}

/** An empty form to fill in; none for a type that has none. */
export function newRecordForm(app: DbApps): PromptsForm | undefined {
  const json = app.getAttr('record_form', toMap)
  return json && newPromptsFormFromJson({ form_title: app.name, ...json })
}

const forms = new WeakMap<DbApps, { options: string; form?: PromptsForm }>()

/** Says how the entries of a type read. Nobody fills this one in: it is the same for all. */
export function getPromptsFormId(app: DbApps): PromptsForm | undefined {
  const known = forms.get(app)
  if (known?.options === app.options) return known.form
  const form = newRecordForm(app)
  forms.set(app, { options: app.options, form })
  return form
}
