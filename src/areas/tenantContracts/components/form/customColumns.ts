/*
 * Turns the fields that a company has configured into form rows over one map of values, keyed by
 * each field's mark. `customColumns` sets what the rows have in common and then spreads the result
 * of `editorOf` over it, so the editor wins: a choice field without options is optional even where
 * its configuration says required. A type without a case of its own adds nothing to the common
 * part.
 */
import type { Column } from '@/components/configured/columns'
import { pickSeveral } from '@/components/pickers/pick'
import type { CustomFieldConfig } from '@/core/api/configuration'
import { toast } from '@/core/feedback'
import { CustomFieldType, missingText, type CustomValues } from '@/areas/contracts/rules/customFields'

function editorOf({
  mark,
  customFieldConfig: { name, type, optionValue = [] },
}: CustomFieldConfig): Partial<Column<CustomValues>> {
  // Brings a stored value into one shape, a list of strings: 'a' becomes ['a'], ['a', 'b'] stays,
  // and a missing or empty value gives an empty list.
  const chosenIn = (values: CustomValues) => [values[mark] || []].flat().map(String)
  switch (type) {
    case CustomFieldType.oneChoice:
    case CustomFieldType.severalChoices:
      // The company has given the field up: what was chosen stands, and nobody can be asked for more.
      if (!optionValue.length)
        return {
          type: 'link',
          required: false,
          text: values => chosenIn(values).join('、'),
          click: () => toast('暂无数据'),
        }
      if (type === CustomFieldType.oneChoice) return { type: 'picker', options: optionValue }
      return {
        type: 'link',
        text: values => chosenIn(values).join('、'),
        async click(values) {
          const picked = await pickSeveral({
            title: name,
            list: optionValue.map(id => ({ id, name: id })),
            checkIdList: chosenIn(values),
          })
          // An empty list is truthy, so a pick of nothing is stored as [], while no answer leaves
          // the old value.
          if (picked) values[mark] = picked.map(({ id }) => id)
        },
      }
    case CustomFieldType.wholeNumber:
    case CustomFieldType.decimal:
      return { type: 'number', limits: { dot: type === CustomFieldType.decimal ? 2 : 0, max: Number.MAX_SAFE_INTEGER } }
    case CustomFieldType.day:
      return { type: 'date', start: '1900-01-01' }
    default:
      return {}
  }
}

/** The rows for the fields that a company has added to its contracts. */
export const customColumns = (configs: readonly CustomFieldConfig[], kind?: string): Column<CustomValues>[] =>
  configs.map(config => ({
    prop: config.mark,
    name: config.customFieldConfig.name,
    required: config.required === 1,
    message: missingText(config, kind),
    ...editorOf(config),
  }))
