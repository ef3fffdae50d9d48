/*
 * Answers requests about templates and sent documents, and adds the table that holds those
 * documents. Templates come from a fixed list, while documents are found through the table's
 * `record` index. Viewing one builds its text anew from the record and the template, then makes a
 * link to it.
 */
import {
  checkTemplateCustomFields,
  econtractBizValidSign,
  getEcontractViewUrl,
  listEContractTemplates,
  orgCertBodyList,
  qysEnterpriseList,
} from '@/areas/signing/api'
import type { Area } from '../../area'
import { answer, ownRecord } from '../../context'
import { flag } from '../../queries'
import { Table } from '../../table'
import { documentLink, hasLapsed, textOf, type Signing } from './actions'
import { countPlaces, findTemplate, templates } from './templates'

declare module '../../store' {
  interface Records {
    signings: Table<Signing, 'record'>
  }
}

/**
 * Uncertified templates are listed only when `isCertified` is exactly 0. The validity check gives
 * a positive flag also for a record without any document, since nothing there has lapsed.
 */
const documentHandlers = [
  answer(listEContractTemplates, ({ type, isCertified }) =>
    templates
      .filter(template => template.type === Number(type) && (template.isCertified || isCertified === 0))
      .map(({ id, name }) => ({ id, name, certPlatform: 1 })),
  ),
  answer(checkTemplateCustomFields, ({ templateId }) => countPlaces(findTemplate(templateId)) > 0),
  answer(orgCertBodyList, (_query, { me: { enterprise, employee } }) => [
    { id: enterprise.tenantId, name: enterprise.name, personList: [{ id: employee.empId, name: employee.name }] },
  ]),
  answer(qysEnterpriseList, (_query, { me: { enterprise } }) => [{ id: enterprise.tenantId, name: enterprise.name }]),
  answer(econtractBizValidSign, ({ id }, { store }) =>
    flag(!store.signings.by('record', id).some(signing => hasLapsed(store, signing))),
  ),
  answer(getEcontractViewUrl, ({ id }, context) => {
    const { store } = context
    // A contract's own id does, too.
    const signing = store.signings.get(id) ?? store.signings.by('record', id)[0]
    // `ownRecord` gets the document first, so an unknown id is refused before its text is built.
    return documentLink(store, textOf(store, ownRecord(context, signing, '合同不存在')))
  }),
]

export const signing: Area = {
  records: () => ({ signings: new Table({ record: ({ bizId }) => bizId }) }),
  handlers: [documentHandlers],
}
