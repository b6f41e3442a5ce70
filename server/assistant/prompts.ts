/**
 * Holds fixed data: prompts with the form fields to be filled in for them, and ready-made
 * questions to start from. A prompt lists its fields in an array, and a field says by its type how
 * it is filled in. The two exports are joined by number alone: the questions point to the prompt
 * with id 4, which has no fields.
 */
interface Field {
  from_identify: string
  form_title: string
  form_hint: string
  form_text_type: 'text' | 'areatext' | 'date' | 'radio'
  is_required: 0 | 1
  form_default_value?: string
  /**
   * What a radio field offers; the other types below go without.
   */
  form_options?: { name: string; value: string }[]
}

interface Prompt {
  id: number
  prompt_type: string
  title: string
  sub_title: string
  describe: string
  /**
   * Empty if nothing has to be filled in, as for id 4.
   */
  options: Field[]
}

/**
 * Name and value are the same word, so renaming a choice also changes its value.
 */
const choices = (...names: string[]) => names.map((name) => ({ name, value: name }))

/** The library, with a field of each kind. */
export const prompts: Prompt[] = [
  {
    id: 1,
    prompt_type: 'food',
    title: '今天吃什么',
    sub_title: '按口味想几道菜',
    describe: '',
    options: [
      { from_identify: 'food', form_title: '食材', form_hint: '家里有什么？', form_text_type: 'text', is_required: 1 },
      {
        from_identify: 'taste',
        form_title: '口味',
        form_hint: '',
        form_text_type: 'radio',
        is_required: 1,
        form_options: choices('清淡', '家常', '香辣'),
      },
    ],
  },
  {
    id: 2,
    prompt_type: 'trip',
    title: '周末去哪儿',
    sub_title: '安排一次全家出行',
    describe: '',
    options: [
      { from_identify: 'day', form_title: '日期', form_hint: '哪一天出发？', form_text_type: 'date', is_required: 1 },
      {
        from_identify: 'people',
        form_title: '同行的人',
        form_hint: '和谁一起去？',
        form_text_type: 'text',
        is_required: 0,
        form_default_value: '全家',
      },
      { from_identify: 'wish', form_title: '想法', form_hint: '想玩些什么？', form_text_type: 'areatext', is_required: 0 },
    ],
  },
  {
    id: 3,
    prompt_type: 'letter',
    title: '写一封信',
    sub_title: '给未来的自己或家人',
    describe: '',
    options: [
      { from_identify: 'reader', form_title: '写给谁', form_hint: '收信的人', form_text_type: 'text', is_required: 1 },
      { from_identify: 'words', form_title: '想说的话', form_hint: '写下几句', form_text_type: 'areatext', is_required: 1 },
    ],
  },
  { id: 4, prompt_type: 'question', title: '随便问问', sub_title: '直接写下问题', describe: '', options: [] },
]

/**
 * The prompt_id must stay the id of the prompt without fields above. The id is used as sort, too,
 * so renumbering a question moves it.
 */
const guide = (id: number, title: string, sub_title: string) => ({
  ...{ id, title, sub_title, prompt_id: 4, prompt: '', answer: '', ask_type: 0, sort: id },
})

export const questionGuide = [
  guide(1, '我最近记录了什么？', '看看最近的几天'),
  guide(2, '我什么时候提到过运动？', '按一个词翻看记录'),
  guide(3, '我什么时候提到过宝宝？', '找回成长的日子'),
]
