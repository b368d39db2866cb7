// The overview's first tab: what a project is, what has been recorded on site, and how far it has come.
import { CHART_COLORS } from '@/engines/charts'
import type { ChartOption, OpenOfAll, ProjectSurvey } from '@/server'
import type { Address } from '@/shell'
import type { RecordListName } from '../lists/recordLists'
import type { ProjectHead } from '../pageTypes'
import { asSent, trendOption } from '../trendOption'
import { visaList } from './dataTabs'
import { pageAddress, type StatisticsEntry } from './figures'

interface SurveyFigure {
  label: string
  text: string
  /** How many are still open. The number stands before the text, as a warning. */
  open?: number
  address?: Address
}

export function surveyFigures(survey: ProjectSurvey, project: ProjectHead): SurveyFigure[] {
  const { project_sn, project_name: prjName } = project
  const department = { project_sn, prjName }
  const listOf = (name: string, url: RecordListName | 'api_project_overview_datum') =>
    pageAddress('pages/object/prjList', { obj: { name, titleText: prjName, sn: project_sn, url } })
  const open = (counts: OpenOfAll = '0/0') => {
    const [left = '0', all = '0'] = counts.split('/')
    return Number(left) > 0 ? { open: Number(left), text: `/${all}` } : { text: counts }
  }
  const attendance = { sn: project_sn, titleText: '项目考勤管理', subTitleText: prjName }
  return [
    { label: '项目归属', text: survey.xiangmuguishu ?? '' },
    {
      label: '项目部',
      text: `${survey.project_num ?? 0}人`,
      address: pageAddress('pages/object/prjDepartment', department),
    },
    {
      label: '劳务队伍',
      text: `${survey.team_num ?? 0}组`,
      address: pageAddress('pages/object/prjLabour', department),
    },
    {
      label: '工程资料',
      text: `${survey.project_datum ?? 0}`,
      address: listOf('工程资料', 'api_project_overview_datum'),
    },
    { label: '项目类型', text: survey.jianzhuleixing || '无' },
    {
      label: '安全文明施工',
      ...open(survey.project_safety),
      address: listOf('安全文明施工', 'api_project_overview_safety'),
    },
    { label: '签证及补充', text: `${survey.project_visa ?? 0}次`, address: visaList(project) },
    {
      label: '施工质量检查',
      ...open(survey.project_quality),
      address: listOf('施工质量检查', 'api_project_overview_quality'),
    },
    {
      label: '开工报告',
      text: `${survey.start_num ?? 0}`,
      address: listOf('开工报告', 'api_project_overview_start'),
    },
    {
      label: '奖罚信息',
      text: `${survey.reward_num ?? 0}`,
      address: listOf('奖罚信息', 'api_project_overview_reward'),
    },
    {
      label: '投诉明细',
      ...open(survey.project_complain),
      address: listOf('投诉明细', 'api_project_overview_complain'),
    },
    {
      label: '项目考勤',
      text: '管理',
      address: pageAddress('pages/object/prj_attend/index', { obj: attendance }),
    },
  ]
}

/** The agreed period, the real one, and whether the work is done. Empty until a start has been agreed. */
export function surveyPeriods(survey: ProjectSurvey): StatisticsEntry[] {
  const { kaigongriqi, jungongriqi, contract_time, finish_status, delay } = survey
  if (!kaigongriqi) return []
  const { actual_start_date: start, actual_end_date: end, construction_days: days } = survey
  const state = Number(finish_status) === 0 ? '未竣工' : '竣工'
  return [
    {
      left: '合同工期',
      right: jungongriqi ? `${kaigongriqi}至${jungongriqi} (${contract_time ?? 0}天)` : '无',
    },
    { left: '实际工期', right: `${start || '~'}至${end || '~'} (${days ?? 0}天)` },
    { left: '竣工状态', right: `${state} ${delay ? ` (已延期${delay}天)` : ''}` },
  ]
}

export const progressChart = ({ echart }: ProjectSurvey): ChartOption =>
  trendOption(echart?.progress_trend, {
    title: '项目进度走势图',
    unit: '单位(%)',
    kwValueFormatter: 'valueFormatterPercent',
    colors: (type) => (type === 'line' ? CHART_COLORS.red : CHART_COLORS.green),
    convert: asSent,
  })

/** Only the enlarged chart has a title, since the tab shows a title above the chart. */
export function outputChart({ echart }: NonNullable<ProjectSurvey['output']>) {
  const option = trendOption(echart, {
    unit: '万元',
    colors: [CHART_COLORS.red, CHART_COLORS.green],
    convert: asSent,
    startsAtZero: true,
  })
  return {
    option,
    enlarged: { ...option, title: { text: '项目产值走势图' }, legend: { orient: 'vertical' } },
  }
}
