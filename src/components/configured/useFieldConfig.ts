import { shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import {
  configGet,
  type CustomFieldConfig,
  type FieldConfiguration,
  type FieldFeatures,
} from '@/core/api/configuration'
import { update } from '@/core/copy'
import { mergeFields, type FieldMerge } from '@/core/fieldConfig'
import { isOk } from '@/core/request'
import { askUntilCome } from '../form/askUntilCome'

export interface FieldConfig<Fields> {
  fieldsObj: Fields
  customFieldConfigs: CustomFieldConfig[]
}

export interface FieldConfigOptions {
  features?: FieldFeatures
  merge?: FieldMerge
}

const configOf = <Fields extends object>(
  data: FieldConfiguration | undefined,
  defaults: Fields,
  merge?: FieldMerge,
): FieldConfig<Fields> => ({
  fieldsObj: mergeFields(defaults, data?.fieldsObj, merge),
  customFieldConfigs: data?.customFieldConfigs ?? [],
})

/**
 * The department's settings for a module's form, over the form's own. Rejects where the connection is lost: without them the
 * form would lack what the company requires. Where the service doesn't tell, the form's own serve: it may never tell.
 */
export async function loadFieldConfig<Fields extends object>(
  moduleMark: string,
  deptId: string,
  defaults: Fields,
  { features = 'default', merge }: FieldConfigOptions = {},
): Promise<FieldConfig<Fields>> {
  const reply = await configGet({ moduleMark, deptId, features }, { silent: true })
  return configOf(isOk(reply) ? reply.data : undefined, defaults, merge)
}

/**
 * The same for a screen: it starts with the form's own settings and follows module and department. Where the connection is
 * lost, the next taps ask again.
 * It waits while the department is undefined; an empty one asks for the company's settings.
 * `onLoad` runs after every load, to put the defaults into a new record. A lost connection ends one too, unanswered.
 */
export function useFieldConfig<Fields extends object>(
  moduleMark: MaybeRefOrGetter<string>,
  deptId: () => string | undefined,
  defaults: Fields | (() => Fields),
  { features = 'default', merge, onLoad }: FieldConfigOptions & { onLoad?: (fieldsObj: Fields) => void } = {},
) {
  const own = () => (typeof defaults === 'function' ? (defaults() as Fields) : defaults)
  const config = shallowReactive({ ...configOf(undefined, own()), isLoaded: false, isAnswered: false })
  const loaded = askUntilCome(
    options => {
      const department = deptId()
      if (department === undefined) return undefined
      return configGet({ moduleMark: toValue(moduleMark), deptId: department, features }, options)
    },
    reply => {
      update(config, configOf(reply?.data, own(), merge), { isLoaded: true, isAnswered: !!reply })
      onLoad?.(config.fieldsObj)
    },
    { on: [() => toValue(moduleMark), deptId], flush: 'sync' },
  )

  return Object.assign(config, {
    /** Settles once the newest load has been applied. */
    loaded,
  }) as Readonly<typeof config & { loaded: typeof loaded }>
}
