/*
 * ESLint runs over the repository with this flat configuration, which layers the project's own
 * bans on the recommended TypeScript and Vue rules. The selectors above the export are plain
 * objects shared by several blocks, and their messages tell the reader what to use instead. Blocks
 * apply from top to bottom, and where two set the same rule for a file, the later one replaces the
 * earlier, options and all.
 */
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import typescript from 'typescript-eslint'
import rooms from './scripts/lint/rooms.js'
import themeValues from './scripts/lint/theme-values.js'

/**
 * Regex text in the selector language, put into both halves of `isRawHtml`. The anchors make it
 * match whole names, so a property called `innerHTMLCache` passes.
 */
const rawHtml = '/^(innerHTML|outerHTML|insertAdjacentHTML|setHTMLUnsafe|parseHTMLUnsafe|createContextualFragment)$/'
const useClock = 'Take time from the clock in #app/base/clock.ts: tests and the sync simulation set it.'
const useRandom = 'Take chance from #app/base/random.ts: the sync simulation seeds it.'

/**
 * The first half finds access such as `element.innerHTML`, the second a key in an object literal
 * or a destructuring pattern, such as `{ innerHTML: text }`.
 */
const isRawHtml = {
  selector: `MemberExpression[property.name=${rawHtml}], Property[key.name=${rawHtml}]`,
  message: 'Text from others passes #app/kit/html.ts.',
}
/**
 * The child combinator limits this to class fields set directly to such a call, as in `count =
 * ref(0)`. A `const count = ref(0)` within a function is no PropertyDefinition and passes.
 */
const isHiddenRef = {
  selector: 'PropertyDefinition > CallExpression[callee.name=/^(ref|shallowRef|computed)$/]',
  message: 'Use a plain field or a getter: the object is reactive, and a forgotten .value is always true in v-if.',
}
/**
 * `new Date()` is caught, but `new Date(time)` passes because it has an argument. Under
 * `Temporal.Now` only `timeZoneId` is let through, since it tells a place and not a time.
 */
const isNow = {
  selector:
    'NewExpression[callee.name="Date"][arguments.length=0], ' +
    'MemberExpression[object.object.name="Temporal"][object.property.name="Now"][property.name!="timeZoneId"]',
  message: useClock,
}

/**
 * `no-restricted-syntax` keeps a single list per file. That is why the block for the inner folders
 * names `isRawHtml` and `isHiddenRef` again beside `isNow`: without them those folders would lose
 * both bans.
 */
export default defineConfig(
  { ignores: ['.cache/', '.data/', 'dist/', '**/*_pb.ts'] },
  typescript.configs.recommended,
  vue.configs['flat/essential'],
  {
    plugins: { own: { rules: { rooms, 'theme-values': themeValues } } },
    languageOptions: { parserOptions: { parser: typescript.parser } },
    linterOptions: { reportUnusedDisableDirectives: 'off' },
    rules: {
      'own/rooms': 'error',
      'own/theme-values': 'error',
      'no-duplicate-imports': 'error',
      'no-restricted-syntax': ['error', isRawHtml, isHiddenRef],
      'vue/no-v-html': 'error',
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-non-null-assertion': 'off',
      // The route table fills one of the kit.
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'always' }],
      '@typescript-eslint/no-unused-expressions': ['error', { allowTaggedTemplates: true }],
      // The type check finds them, in templates too.
      '@typescript-eslint/no-unused-vars': 'off',
    },
  },
  {
    files: ['app/{base,store,data,link,services}/**'],
    ignores: ['app/base/{clock,manual-clock,random}.ts', '**/*.test.ts', '**/testing/**'],
    rules: {
      'no-restricted-syntax': ['error', isRawHtml, isHiddenRef, isNow],
      'no-restricted-globals': ['error', ...['setTimeout', 'setInterval'].map((name) => ({ name, message: useClock }))],
      'no-restricted-properties': [
        'error',
        { object: 'Date', property: 'now', message: useClock },
        { object: 'Math', property: 'random', message: useRandom },
      ],
    },
  },
  { files: ['**/*.test.ts', '**/testing/**'], rules: { '@typescript-eslint/no-explicit-any': 'off' } },
  { files: ['app/kit/html.ts'], rules: { 'no-restricted-syntax': 'off' } },
)
