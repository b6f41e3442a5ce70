import { colorText } from './colors.ts'
import { iconText } from './icons.ts'
import { Kind, type RecordType } from './record-type.ts'

const categories = {
  [Kind.record]: 'category',
  [Kind.tab]: 'category',
  [Kind.group]: 'status',
  [Kind.tabBar]: 'tabBar',
}

/** A type as the app and the server read it. */
export const toEntry = (type: RecordType) => ({
  id: type.id,
  created_at: null,
  name: type.name,
  title: type.title ?? null,
  children: type.children ?? [],
  // Not the place in the list: that would change with each new neighbour.
  sort: type.id,
  options: JSON.stringify(optionsOf(type)),
  is_cate: type.kind ?? Kind.record,
  form_name: type.formName,
  category: categories[type.kind ?? Kind.record],
})

export type Entry = ReturnType<typeof toEntry> & { updated_at: string }

const optionsOf = ({ icon, color, unit, form, tool, setting }: RecordType) => ({
  icon: iconText(icon),
  iconColor: colorText(color),
  unit,
  ...(tool && {
    homeApps: true,
    guidList: tool.isSuggested,
    optionHomeDisplayTitle: tool.title,
    optionRoute: tool.route,
  }),
  record_form: form,
  setting_form: setting,
})
