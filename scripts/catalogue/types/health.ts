/*
 * Defines the health tab and types entered on it, as plain data built with the form helpers. The
 * first entry is the tab, which points to its types by id through children; the entries after it
 * say how a type looks and what its form asks.
 */
import { amount, choice, choices, field, list, time } from '../form.ts'
import { Kind, type RecordType } from '../record-type.ts'

/**
 * An option's value is its name, so a default must be spelled exactly like one of the options, as
 * 空腹 is. Form name and field key need not agree: temperature uses one word for both, while
 * record_blood_sugar keeps its number under blood_sugar.
 */
export const healthTypes: RecordType[] = [
  {
    id: 30,
    name: '健康',
    formName: 'health',
    title: '体温、体重、血糖和不舒服的时候',
    icon: 'monitor_heart',
    color: 'teal',
    kind: Kind.tab,
    children: [62, 64, 31, 33, 34],
    tool: { title: '健康', route: '/home/menstruation/calendar-record' },
  },
  {
    id: 62,
    name: '体温',
    formName: 'temperature',
    title: '发烧时隔几小时量一次',
    icon: 'device_thermostat',
    color: 'coral',
    unit: '℃',
    form: list(
      amount('temperature', '体温', '℃', 42),
      field('measured_at', '测量部位', choice('腋下', '耳朵', '额头', '口腔')),
      time('测量时间'),
    ),
  },
  {
    id: 31,
    name: '血糖',
    formName: 'record_blood_sugar',
    title: '空腹和餐后',
    icon: 'bloodtype',
    color: 'rose',
    unit: 'mmol/L',
    form: list(
      amount('blood_sugar', '血糖', ' mmol/L', 30),
      field(
        'measured_when',
        '什么时候测的',
        choice('空腹', '早餐后两小时', '午餐前', '午餐后两小时', '晚餐前', '晚餐后两小时', '睡前', '随机'),
        { form_category: 'sub_stat', form_default_value: '空腹', is_required: 1 },
      ),
      time('测量时间'),
    ),
  },
  {
    id: 33,
    name: '不舒服',
    formName: 'symptoms',
    title: '看医生时说得清楚',
    icon: 'sick',
    color: 'amber',
    form: choices('发烧', '咳嗽', '流鼻涕', '嗓子疼', '头痛', '肚子疼', '拉肚子', '呕吐', '过敏', '牙疼'),
  },
  {
    id: 34,
    name: '用药',
    formName: 'medicine',
    title: '吃过药就点一下',
    icon: 'medication',
    color: 'sky',
    form: choices('退烧药', '感冒药', '消炎药', '止痛药', '肠胃药', '过敏药', '降压药', '降糖药', '维生素', '钙片'),
  },
]
