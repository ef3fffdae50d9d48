/*
 * Registers the area of leads and enquiries with the backend: its tables, sample data, form rules,
 * request handlers and a catch-up step that sends the reminders that are due. Seeding has to
 * follow the houses, because the sample enquiries are made from vacant rooms.
 */
import { clueModules } from '@/areas/clues/rules/form'
import type { Area } from '../../area'
import { Table } from '../../table'
import { sendDueReminders } from './actions'
import { clueHandlers } from './clues'
import { enquiryHandlers } from './enquiries'
import { seedClues, seedPastClues } from './seed'

/**
 * Shared by the field rules below; a field that needs more spreads it into an object of its own.
 */
const required = { required: 1 }

export const clues: Area = {
  records: () => ({
    clues: new Table({ tenant: clue => clue.tenantId }),
    enquiries: new Table({ tenant: enquiry => enquiry.tenantId }),
    clueReminders: new Table({}),
  }),
  seed: seedClues,
  seedPast: seedPastClues,
  seedAfter: ['houses'],
  configuration: {
    fields: {
      [clueModules.renter]: { urgencyLevel: { default: 2 } },
      [clueModules.owner]: {
        urgencyLevel: { default: 2 },
        deCentralizedHouse: { cityId: required, room: { ...required, default: 2 } },
      },
    },
    // 滨江门店 wants to know more of its callers.
    departments: {
      d112: {
        fields: { [clueModules.renter]: { sourceChannelId: required, acceptMoney: required, demandType: required } },
      },
    },
  },
  handlers: [clueHandlers, enquiryHandlers],
  catchUp: sendDueReminders,
}
