/*
 * Sorts, filters and searches the items for the list, and remembers whether the guide was
 * finished. What is shown is worked out anew from the fields: the items are sorted first, and then
 * either the search or the filter narrows them. The filters come from the same sorted items, so a
 * new order moves them too.
 */
import { BaseController } from '#app/kit/controller.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { preferences } from '#app/platform/preferences.ts'
import { demoItems } from './demo-items.ts'
import type { ItemStory } from './item-story.ts'

/** Holds for the phone, whoever uses it. */
const completeKey = 'item_story_onboarding_complete'

export const everything = '全部'

const orders = {
  最新添加: (one: ItemStory, other: ItemStory) => compare(other.acquiredDate, one.acquiredDate),
  最早添加: (one: ItemStory, other: ItemStory) => compare(one.acquiredDate, other.acquiredDate),
  名称排序: (one: ItemStory, other: ItemStory) => compare(one.name, other.name),
}
export type SortOption = keyof typeof orders
export const sortOptions = Object.keys(orders) as SortOption[]

/**
 * Compares by code unit, not by pronunciation, and gives -1, 0 or 1: 手 stands before 旅, 毕 and 生.
 */
const compare = (one: string, other: string) => Number(one > other) - Number(one < other)

export class ItemStoryController extends BaseController {
  items: readonly ItemStory[] = demoItems
  /** A tag or a source. */
  selectedFilter = everything
  sortOption: SortOption = '最新添加'
  isSearching = false
  searchQuery = ''
  showOnboarding = !preferences.flag(completeKey)

  /** All items in the chosen order. */
  private get ordered() {
    return this.items.toSorted(orders[this.sortOption])
  }

  get allTagsAndSources() {
    return [...new Set([everything, ...this.ordered.flatMap(({ source, tags }) => [source, ...tags])])]
  }

  /** Whoever searches finds among all items. */
  get sortedItems() {
    const query = this.searchQuery.toLowerCase()
    // A search leaves the chosen filter aside. The line break keeps a match from running from the
    // end of the name into the description.
    if (query) return this.ordered.filter((item) => `${item.name}\n${item.description}`.toLowerCase().includes(query))
    if (this.selectedFilter === everything) return this.ordered
    return this.ordered.filter(({ source, tags }) => [source, ...tags].includes(this.selectedFilter))
  }

  toggleFilter(filter: string) {
    this.selectedFilter = this.selectedFilter === filter ? everything : filter
  }

  endSearch() {
    this.isSearching = false
    this.searchQuery = ''
  }

  async completeOnboarding() {
    // The guide goes only once the flag is stored; otherwise it stays open.
    if (await tryToStore(() => preferences.set(completeKey, true))) this.showOnboarding = false
  }
}
