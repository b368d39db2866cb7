import type { SystemTexts } from '@/server/types'

const SAMPLE = '<p style="color: #666">本文为演示文本，不具有法律效力。更新日期：2026年12月1日</p>'

export const systemTexts: SystemTexts = {
  system_serve_agreement: `${SAMPLE}
    <h3>一、服务内容</h3>
    <p>Quenvoro为工程建设企业提供项目管理、流程审批、考勤打卡、发票登记与预算管理等云服务。注册或登录即表示您已阅读并同意本协议。</p>
    <h3>二、账号与安全</h3>
    <p>您应使用本人的手机号码注册，并妥善保管密码和验证码。<strong>请勿将账号转借他人。</strong></p>
    <h3>三、企业数据</h3>
    <p>您在企业内提交的表单、照片和审批意见归该企业所有，企业管理员可以按权限查看和管理。您退出企业后，这些数据仍由企业保留。</p>
    <h3>四、使用规范</h3>
    <ol><li>不得上传违法或侵害他人权益的内容；</li><li>不得伪造考勤、发票或审批记录；</li><li>不得干扰服务的正常运行。</li></ol>
    <h3>五、协议的变更与终止</h3>
    <p>协议如有重要变更，我们会通过系统消息通知您。您可以随时在“设置”中注销账号。</p>`,
  system_privacy_policy: `${SAMPLE}
    <h3>一、我们收集哪些信息</h3>
    <ul><li>注册和登录时：手机号码、姓名；</li><li>考勤打卡时：经您授权的位置；</li><li>填写表单时：您主动选择的照片和文件。</li></ul>
    <h3>二、我们如何使用信息</h3>
    <p>上述信息仅用于向您和您所在的企业提供服务。未经您的同意，我们不会向第三方提供您的个人信息。应用接入的组件见<a href="https://example.com/sdk">第三方SDK目录</a>。</p>
    <h3>三、您的权利</h3>
    <p>您可以查阅、更正您的个人信息，撤回授权或注销账号。</p>
    <h3>四、联系我们</h3>
    <p>如有疑问，请致电<a href="tel:4000000000">400-000-0000</a>。</p>`,
  system_thirdparty_sdk: `${SAMPLE}
    <table>
      <tr><th>类别</th><th>用途</th><th>涉及的信息</th></tr>
      <tr><td>消息推送</td><td>送达待办和通知</td><td>设备标识</td></tr>
      <tr><td>地图定位</td><td>考勤打卡</td><td>位置</td></tr>
      <tr><td>对象存储</td><td>保存照片和文件</td><td>您上传的文件</td></tr>
    </table>`,
  system_statement: `${SAMPLE}<p>应用内的统计数据由企业成员填报的记录汇总而成，仅供经营参考，不作为结算依据。</p>`,
  system_help: `<h3>如何加入企业？</h3><p>搜索企业名称并提交申请，管理员同意后即可使用。</p>
    <h3>忘记密码怎么办？</h3><p>在登录页点击“忘记密码?”，通过短信验证码重新设置。</p>`,
  system_copyright: '<p>© 2026 Quenvoro 保留所有权利。</p>',
  system_service_phone: '<p>400-000-0000</p>',
  system_flow_addr: `<h3>在电脑上可以做什么？</h3>
    <ol><li>设计表单和审批流程；</li><li>分配角色和应用权限；</li><li>导入项目、合同和人员。</li></ol>
    <p>用电脑浏览器打开下方地址，再用手机扫码登录。</p>`,
  system_pc_addr: '<p>https://console.example.com</p>',
}
