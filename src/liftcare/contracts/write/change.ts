import { reactive, ref } from 'vue'
import {
  actingUser,
  approvalOf,
  approvalOpener,
  readApprovalLevels,
  updateRecordStatus,
} from '@/frame/approvals/requests'
import { $api } from '@/frame/http'
