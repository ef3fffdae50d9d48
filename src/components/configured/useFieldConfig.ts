import { shallowReactive, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { configGet, type CustomFieldConfig, type FieldFeatures } from '@/core/api/configuration'
import { update } from '@/core/copy'
import { mergeFields, type FieldMerge } from '@/core/fieldConfig'
import { okReply } from '@/core/request'

export interface FieldConfig<Fields> {
  fieldsObj: Fields
  customFieldConfigs: CustomFieldConfig[]
}

export interface FieldConfigOptions {
  features?: FieldFeatures
  merge?: FieldMerge
}

/** The department's settings for a module's form, over the form's own. Those stand alone when the question fails. */
export async function loadFieldConfig<Fields extends object>(
  moduleMark: string,
  deptId: string,
  defaults: Fields,
  { features = 'default', merge }: FieldConfigOptions = {},
): Promise<FieldConfig<Fields>> {
  const data = (await okReply(configGet({ moduleMark, deptId, features })))?.data
  return {
    fieldsObj: mergeFields(defaults, data?.fieldsObj, merge),
    customFieldConfigs: data?.customFieldConfigs ?? [],
  }
}

/**
 * The same for a screen: it starts with the form's own settings and follows module and department.
 * It waits while the department is undefined; an empty one asks for the company's settings.
 * `onLoad` runs after every load, to put the defaults into a new record.
 */
export function useFieldConfig<Fields extends object>(
  moduleMark: MaybeRefOrGetter<string>,
  deptId: () => string | undefined,
  defaults: Fields | (() => Fields),
  options: FieldConfigOptions & { onLoad?: (fieldsObj: Fields) => void } = {},
) {
  const own = () => (typeof defaults === 'function' ? (defaults() as Fields) : defaults)
  const config = shallowReactive({
    fieldsObj: mergeFields(own(), undefined),
    customFieldConfigs: [] as CustomFieldConfig[],
    isLoaded: false,
    /** Settles once the newest load has been applied. */
    async loaded(): Promise<void> {
      for (let awaited; awaited !== newest;) await (awaited = newest)
    },
  })
  let newest: Promise<unknown> | undefined

  watch(
    [() => toValue(moduleMark), deptId],
    ([mark, department]) => {
      if (department === undefined) return
      const mine = loadFieldConfig(mark, department, own(), options).then(answer => {
        if (mine !== newest) return
        update(config, answer, { isLoaded: true })
        options.onLoad?.(answer.fieldsObj)
      })
      newest = mine
    },
    { immediate: true, flush: 'sync' },
  )

  return config as Readonly<typeof config>
}
