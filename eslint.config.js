/*
 * Exports the lint rules as a list of blocks, each for the files that its globs match. Where
 * several blocks match a file and set the same rule, the last one wins and replaces the options
 * whole, so the order of the blocks matters. General rules for scripts come first, then those for
 * the app's sources, their imports, the simulated hardware and the code that is checked with
 * types; specs are relaxed after that, and templates come last. The constants before the export
 * hold the longer selectors and lists that the blocks refer to.
 */
import js from '@eslint/js';
import angular from 'angular-eslint';
import importSort from 'eslint-plugin-simple-import-sort';
import tseslint from 'typescript-eslint';
import ionicParts from './tools/lint/ionic-parts.js';
import layers from './tools/lint/layers.js';

/**
 * Matches a field of a class whose first decorator is Component or Directive, unless the field is
 * readonly, static or private, or its own first decorator is Input, Output or ViewChild. So `count
 * = 0` is refused, and `protected count = 0` as well, while `readonly count = signal(0)` passes.
 */
const plainPublicField =
  "ClassDeclaration[decorators.0.expression.callee.name=/^(Component|Directive)$/] > ClassBody > PropertyDefinition[readonly!=true][static!=true][accessibility!='private']:not([decorators.0.expression.callee.name=/^(Input|Output|ViewChild)$/])";

/** Nobody has to wait for these: a failed navigation reaches the error handler. */
const navigation = ['navigate', 'navigateByUrl', 'navigateForward', 'navigateBack', 'navigateRoot'];

/**
 * The expression is tested against the path as the import writes it, so
 * `../../local-cloud/store.ts` is caught. Two blocks use it: one for the app's code, and one for
 * the specs and the modal controller, which are exempt from the other import limits but not from
 * this one.
 */
const noLocalCloud = { regex: '/local-cloud/', message: 'Nothing simulated is shipped.' };

/** The oldest phones that the app runs on lack these. Newer parts of the language itself are refused by the compiler. */
const tooNew = [
  { object: 'URL', property: 'canParse' },
  { object: 'URL', property: 'parse' },
  { object: 'AbortSignal', property: 'any' },
  { object: 'Response', property: 'json' },
  { property: 'checkVisibility' },
  { property: 'showPopover' },
  { property: 'startViewTransition' },
].map((member) => ({ ...member, message: 'iOS 16 lacks it.' }));

/**
 * An object with nothing but `ignores` takes these folders out of linting altogether. The
 * `ignores` that stand beside `files` further down merely narrow their own block, so a file left
 * out there is still linted by the others.
 */
export default tseslint.config(
  { ignores: ['dist/', '.angular/', 'out-tsc/', 'reports/', 'src/assets/', 'test-results/', 'android/', 'ios/'] },
  {
    files: ['**/*.{ts,js,mjs}'],
    extends: [js.configs.recommended, ...tseslint.configs.recommended],
    plugins: { 'import-sort': importSort },
    rules: {
      // One block: what has effects, packages, then our own from far to near.
      'import-sort/imports': ['error', { groups: [['^\\u0000', '^node:', '^@?\\w', '^', '^\\.']] }],
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none' },
      ],
      '@typescript-eslint/no-unsafe-declaration-merging': 'off',
      '@typescript-eslint/no-empty-object-type': 'off',
      'no-undef': 'off',
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { house: { rules: { 'ionic-parts': ionicParts, layers } } },
    rules: {
      'house/layers': 'error',
      'house/ionic-parts': 'error',
      '@angular-eslint/prefer-on-push-component-change-detection': 'error',
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/directive-class-suffix': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/no-output-native': 'off',
      '@angular-eslint/no-output-on-prefix': 'off',
      'no-restricted-syntax': [
        'error',
        {
          selector: plainPublicField,
          message: 'A template cannot follow a plain field: use a private or readonly signal, or a getter over one.',
        },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/**/*.spec.ts', 'src/app/ui/modals/modal-controller.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: '@ionic/angular/modal-controller',
              message: 'It gives modals no spoken name: inject the one of ui/modals/modal-controller.ts.',
            },
            {
              name: '@angular/common',
              importNames: ['CurrencyPipe', 'DatePipe', 'DecimalPipe', 'PercentPipe'],
              message: 'Wherever it is used, its code joins the first load: format with Intl.',
            },
          ],
          patterns: [noLocalCloud],
        },
      ],
    },
  },
  {
    files: ['src/**/*.spec.ts', 'src/app/ui/modals/modal-controller.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: [noLocalCloud] }] },
  },
  {
    files: ['local-cloud/hardware/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            { regex: '/src/', message: 'Devices share no code with the app, or they would share its mistakes.' },
          ],
        },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/**/*.spec.ts', 'src/**/*.testing.ts', 'src/test-setup.ts'],
    languageOptions: { parserOptions: { project: 'tsconfig.app.json', tsconfigRootDir: import.meta.dirname } },
    rules: {
      'no-restricted-properties': ['error', ...tooNew],
      // Those that stood before the rule are counted in eslint-suppressions.json.
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-floating-promises': ['error', { allowForKnownSafeCalls: navigation }],
      '@typescript-eslint/only-throw-error': 'error',
      // Ionic's life-cycle hooks are declared without a result; what they reject with reaches the error handler.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: { inheritedMethods: false } }],
    },
  },
  {
    files: ['src/**/*.spec.ts'],
    rules: {
      'house/layers': 'off',
      'house/ionic-parts': 'off',
      '@angular-eslint/prefer-on-push-component-change-detection': 'off',
      'no-restricted-syntax': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    rules: {
      '@angular-eslint/template/click-events-have-key-events': 'off',
      '@angular-eslint/template/interactive-supports-focus': 'off',
    },
  },
);
