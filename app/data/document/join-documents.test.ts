/*
 * Pins down how two changes made from one earlier version become one text. The first table hands
 * operations straight to joinDocuments, while the other tests go through merge with JSON text.
 * Importing join-documents.ts also registers its joining function with merge, which the diary test
 * relies on.
 */
import { expect, test } from 'vitest'
import { merge } from '#app/store/merge.ts'
import type { Operation } from './document.ts'
import { joinDocuments } from './join-documents.ts'

const text = (insert: string): Operation[] => [{ insert }]
const photo = { insert: { image: 'photo.jpg' } }
/**
 * Each photo gets a line break of its own, so that each is a line that can be taken away alone.
 */
const photos = (...names: string[]) => names.flatMap((image) => [{ insert: { image } }, { insert: '\n' }])
const bold = { attributes: { bold: true } }

// After the name come the known versions, the first one foremost, then ours, theirs and the
// result. No row says who is later, so ours is, and at the same place theirs stands first: 公园 from
// ours and 外婆家 from theirs give 外婆家 above 公园. A second known version is one that was sent; changes
// count from it only if theirs already contains it.
test.each<[string, Operation[][], Operation[], Operation[], Operation[]]>([
  ['paragraphs of both', [text('早饭\n')], text('早饭\n公园\n'), text('早饭\n外婆家\n'), text('早饭\n外婆家\n公园\n')],
  ['first words on an empty page', [text('\n')], text('公园\n'), text('外婆家\n'), text('外婆家\n公园\n')],
  [
    'much that is new above and below a short text',
    [text('小满会笑了\n')],
    text('早上\n喂了鸭子\n小满会笑了\n'),
    text('今天小满会笑了！\n外婆来了\n晚上\n'),
    text('早上\n喂了鸭子\n今天小满会笑了！\n外婆来了\n晚上\n'),
  ],
  ['words in a line that the other breaks in two', [text('早饭。公园。\n')], text('早饭。公园，鸭子。\n'), text('早饭。\n公园。\n'), text('早饭。\n公园，鸭子。\n')],
  ['words in a line that the other joins with the one before', [text('早饭。\n公园。\n')], text('早饭。\n公园，鸭子。\n'), text('早饭。公园。\n'), text('早饭。公园，鸭子。\n')],
  ['a line between two that the other joins', [text('早饭。\n公园。\n')], text('早饭。\n鸭子。\n公园。\n'), text('早饭。公园。\n'), text('早饭。\n鸭子。\n公园。\n')],
  ['a new line much like the one below, which both change', [text('9点喝奶90\n')], text('7点喝奶70\n9点喝奶90，睡\n'), text('9点喝奶95\n'), text('7点喝奶70\n9点喝奶95，睡\n')],
  ['words before a number that the other corrects', [text('8点喝奶\n')], text('下午8点喝奶\n'), text('9点喝奶\n'), text('下午9点喝奶\n')],
  ['photos that each has removed', [photos('1', '2', '3', '4')], photos('2', '3', '4'), photos('1', '2', '3'), photos('2', '3')],
  [
    'words in a line that the other takes away with its photo',
    [[photo, { insert: '\n早饭\n' }]],
    [photo, { insert: '鸭子\n早饭\n' }],
    text('早饭\n'),
    text('鸭子\n早饭\n'),
  ],
  [
    'formats, and a photo in the same words',
    [text('去了公园\n')],
    [{ insert: '去了' }, { insert: '公园', ...bold }, { insert: '\n' }],
    [{ insert: '去了公' }, photo, { insert: '园\n' }],
    [{ insert: '去了' }, { insert: '公', ...bold }, photo, { insert: '园', ...bold }, { insert: '\n' }],
  ],
  ['words that theirs has seen', [text('早饭\n'), text('早饭\n公园\n')], text('早饭\n公园真美\n'), text('早饭\n公园\n外婆家\n'), text('早饭\n公园真美\n外婆家\n')],
  ['a figure that was sent, and that theirs corrects', [text('花了9元\n'), text('花了28元\n')], text('花了28元\n在家\n'), text('花了39元\n'), text('花了39元\n在家\n')],
  ['words that theirs has seen, above a line of one letter', [text('早饭\n'), text('早饭好吃\n')], text('早饭好吃，公园\n'), text('早饭好吃\n早\n'), text('早饭好吃，公园\n早\n')],
  ['words like those that were sent', [[], text('早饭\n')], text('早饭\n午饭\n'), text('晚饭\n'), text('晚饭\n早饭\n午饭\n')],
])('two changes of a document are joined: %s', (_, known, ours, theirs, joined) => {
  expect(joinDocuments({ known, ours, theirs })).toEqual(joined)
})

test('a diary deep in a record is joined, too, in two lines where both go on with one; a malformed one leaves the later whole', () => {
  // The document is text inside the text of a page inside the text of a record, so merge has to go
  // down through two layers of JSON strings.
  const page = (diary: string) => JSON.stringify({ page: JSON.stringify({ diary }) })
  const join = (ours: string, theirs: string, later: 'ours' | 'theirs') =>
    merge('json', { known: [page('[{"insert":"粥\\n"}]')], ours: page(ours), theirs: page(theirs), later })
  // 热 is new before the known letter and 饭 after it, so both fit into one line.
  expect(join('[{"insert":"粥饭\\n"}]', '[{"insert":"热粥\\n"}]', 'ours')).toBe(page('[{"insert":"热粥饭\\n"}]'))
  // Both add to the end of the same line: theirs keeps it and ours follows in a line of its own,
  // whichever is the later.
  for (const later of ['ours', 'theirs'] as const)
    expect(join('[{"insert":"粥，饭\\n"}]', '[{"insert":"粥。菜\\n"}]', later)).toBe(page('[{"insert":"粥。菜\\n，饭\\n"}]'))
  // An empty text counts as an emptied document. The line stays although the later side took it
  // away, because ours had written in it.
  expect(join('[{"insert":"粥饭\\n"}]', '', 'theirs')).toBe(page('[{"insert":"粥饭\\n"}]'))
  // A step without an insert makes the text no document, so nothing is joined.
  expect(join('[{"insert":"粥饭\\n"}]', '[{"retain":1}]', 'theirs')).toBe(page('[{"retain":1}]'))
})

// The columns are the known words, ours, theirs and the result. Where 35 became 38 in ours and 36
// in theirs, 38 stands whole: something like 386 would be a figure that nobody wrote.
test.each([
  ['公园', '早饭\\n公园', '公园\\n晚饭', '早饭\\n公园\\n晚饭'],
  ['午饭花了35元', '午饭花了38元，和外婆', '午饭花了36元', '午饭花了38元，和外婆'],
  ['午饭花了35元', '午饭花了三十六元，打车12元', '午饭花了38元', '午饭花了三十六元，打车12元'],
  ['8点睡，睡了2小时', '9点睡，睡了3小时', '8点半睡，睡了2小时30分', '9点睡，睡了3小时'],
  ['喝奶', '喝奶60ml', '喝奶90ml，睡了', '喝奶60ml，睡了'],
  ['公园', '公园\\n午饭花了35元', '公园\\n和外婆午饭花了35元', '公园\\n和外婆午饭花了35元'],
  ['会走路了', '自己走路了', '自己走路了，走了三步', '自己走路了，走了三步'],
])('what two people make of the words "%s" makes no new figure, and nothing twice', (...versions) => {
  // The words go into the JSON as they are, so the table writes a line break as a backslash and an
  // n.
  const [known, ours, theirs, joined] = versions.map((say) => `{"voice_record":{"say":"${say}"}}`) as [string, string, string, string]
  expect(merge('json', { known: [known], ours, theirs })).toBe(joined)
  // The sides change places and the later one with them, so the result must not depend on which
  // side holds which change.
  expect(merge('json', { known: [known], ours: theirs, theirs: ours, later: 'theirs' })).toBe(joined)
})
