import {
  mdiBookOpenPageVariantOutline,
  mdiBriefcaseOutline,
  mdiCalendarRange,
  mdiChartBoxOutline,
  mdiChartLine,
  mdiClipboardListOutline,
  mdiCogOutline,
  mdiCounter,
  mdiFileDocumentOutline,
  mdiFilterOutline,
  mdiFormSelect,
  mdiFormatListChecks,
  mdiSitemapOutline,
} from '@mdi/js'
import { checklists, group } from '../menu-items'

export const checklistMenu = group('Checklists', mdiFormatListChecks, [
  checklists('Checklists', mdiClipboardListOutline, '/MainChecklist', 'SCN_CHCK_MY_CHECKLIST'),
  checklists('Cases', mdiBriefcaseOutline, '/case_instances', 'SCN_CHCK_CASE_BASED'),
  checklists('Forms', mdiFormSelect, '/form_maintenance', 'SCN_CHCK_FORMS'),
  group('Reports', mdiChartBoxOutline, [
    checklists('Form answers', mdiFileDocumentOutline, '/showlist_all_report', 'SCN_CHCK_REPORTS'),
    checklists('Task scores', mdiCounter, '/task_score_report', 'SCN_CHCK_REPORTS'),
    checklists('Task performance', mdiChartLine, '/task_performance_report', 'SCN_CHCK_REPORTS'),
  ]),
  group('Set-up', mdiCogOutline, [
    checklists('Processes', mdiSitemapOutline, '/process_mstr', 'SCN_PROCESS'),
    checklists('Checklists by type', mdiFilterOutline, '/master_checklist/by_type', 'SCN_CHCK_MY_CHECKLIST'),
    checklists(
      'Checklists and their tasks',
      mdiBookOpenPageVariantOutline,
      '/master_checklist',
      'SCN_CHCK_MY_CHECKLIST',
    ),
    checklists('Cases by day number', mdiCalendarRange, '/case_instances_by_day', 'SCN_CHCK_CASE_BASED'),
  ]),
])
