/*
 * Checks which items the list shows for a given order, filter and search, and in which order the
 * filters stand, all with the example items.
 */
import { expect, test } from 'vitest'
import { ItemStoryController } from './item-story-controller.ts'

test.each([
  [{}, ['手工陶瓷杯', '生日熊玩偶', '旅行明信片', '毕业礼物']],
  [{ sortOption: '最早添加' }, ['毕业礼物', '旅行明信片', '生日熊玩偶', '手工陶瓷杯']],
  [{ sortOption: '名称排序' }, ['手工陶瓷杯', '旅行明信片', '毕业礼物', '生日熊玩偶']],
  [{ selectedFilter: '美好回忆' }, ['旅行明信片']],
  [{ selectedFilter: '自己购买' }, ['手工陶瓷杯']],
  [{ selectedFilter: '美好回忆', searchQuery: '礼物' }, ['生日熊玩偶', '毕业礼物']],
  [{ searchQuery: ' ' }, []],
] as const)('%o', (choice, names) => {
  // The choices are set straight on the fields. A lone space finds nothing, as no example has one
  // in its name or description.
  const controller = Object.assign(new ItemStoryController(), choice)
  expect(controller.sortedItems.map(({ name }) => name)).toEqual(names)
})

test('the filters stand in the order of the things', () => {
  const { allTagsAndSources } = new ItemStoryController()
  expect(allTagsAndSources.slice(0, 6)).toEqual(['全部', '自己购买', '日常使用', '手工艺品', '好友赠送', '珍贵回忆'])
  expect(allTagsAndSources).toHaveLength(14)
})
