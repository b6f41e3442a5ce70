/** What money is spent on and comes from. */
export const expenseCategories = [
  ['餐饮', '🍜', '#FFFF8A65'],
  ['购物', '🛍️', '#FFBA68C8'],
  ['服饰美容', '👗', '#FFF48FB1'],
  ['交通', '🚇', '#FF4FC3F7'],
  ['宝宝用品', '🍼', '#FFF06292'],
  ['医疗', '💊', '#FFE57373'],
  ['住房', '🏠', '#FF8D6E63'],
  ['通讯', '📱', '#FF64B5F6'],
  ['教育', '📚', '#FF5C6BC0'],
  ['娱乐', '🎬', '#FF7986CB'],
  ['人情', '🎁', '#FFFFB74D'],
  ['其他支出', '🧾', '#FF90A4AE'],
] as const

/**
 * `fixed-tags.ts` numbers these after 12 themes and 12 expenses, so 工资 gets 2222222325. A new
 * expense would move all of them by one.
 */
export const incomeCategories = [
  ['工资', '💰', '#FF66BB6A'],
  ['奖金', '🏆', '#FFFFCA28'],
  ['红包', '🧧', '#FFEF5350'],
  ['理财', '📈', '#FF42A5F5'],
  ['报销', '💳', '#FF26C6DA'],
  ['其他收入', '🪙', '#FF26A69A'],
] as const

/**
 * Needs the lists to be `as const`; otherwise the names would widen to plain strings.
 */
type Names<T extends readonly (readonly [string, ...unknown[]])[]> = T[number][0]
export type ExpenseCategory = Names<typeof expenseCategories>
export type IncomeCategory = Names<typeof incomeCategories>

/**
 * One map for both lists, so a name may stand in only one of them.
 */
const emojis = new Map<string, string>(
  [...expenseCategories, ...incomeCategories].map(([name, emoji]) => [name, emoji]),
)

/**
 * The type admits only listed names, so the lookup can't miss.
 */
export const emojiOf = (category: ExpenseCategory | IncomeCategory) => emojis.get(category)!
