import { pinyin } from 'pinyin-pro'
import { setReadCharacters } from './name-words.ts'

// The database worker imports this file for its effect.
setReadCharacters((text) => pinyin(text, { toneType: 'none', type: 'array', v: true }))
